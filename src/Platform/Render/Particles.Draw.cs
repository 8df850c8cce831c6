namespace Lorvex.Platform;

public sealed partial class Particles
{
    static Instance[] places = new Instance[1024];
    static float[] distances = new float[1024];
    static int[] order = new int[1024];

    protected internal override void Draw(View view)
    {
        // only what is solid throws shadows
        if (view.ForShadow && Look != ParticleLook.Mesh) return;
        if (places.Length < count)
        {
            places = new Instance[count * 2];
            distances = new float[count * 2];
            order = new int[count * 2];
        }

        var (toWorld, scale) = Local ? (Node.ToWorld, Node.Scale.X) : (Matrix4x4.Identity, 1);
        for (var i = 0; i < count; i++) order[i] = i;
        if (Sorted && Look != ParticleLook.Mesh)
        {
            var from = Local ? Node.PointToLocal(view.Eye) : view.Eye;
            for (var i = 0; i < count; i++) distances[i] = -Vector3.DistanceSquared(alive[i].Position, from);
            Array.Sort(distances, order, 0, count);
        }

        var eye = view.Eye;
        var upward = view.Up;
        var pictures = Columns * Rows;
        for (var i = 0; i < count; i++)
        {
            ref readonly var one = ref alive[order[i]];
            var t = one.Age / one.Life;
            var size = one.Size * scale * (SizeOverLife?[t] ?? 1);
            var color = one.Color;
            if (ColorOverLife != null) color *= ColorOverLife.Light(t);
            var at = Local ? Vector3.Transform(one.Position, toWorld) : one.Position;
            var right = Vector3.Zero;
            var up = Vector3.Zero;
            // a flat picture needs no third direction: it carries which of the pictures is shown
            var third = new Vector3(pictures == 1 ? 0 : Math.Min(MathF.Floor((PicksPicture ? one.Chance : t) * pictures), pictures - 1),
                Columns, Rows);
            switch (Look)
            {
                case ParticleLook.Facing:
                    // to the eye itself, not along the view: smoke doesn't turn with the head
                    var away = at - eye;
                    right = Vector3.Cross(upward, away);
                    right *= size / MathF.Max(right.Length(), 1e-5f);
                    up = Vector3.Cross(away, right) / MathF.Max(away.Length(), 1e-5f);
                    Roll(ref right, ref up, one.Turn);
                    break;
                case ParticleLook.Stretched:
                    var velocity = one.Velocity + one.Drift;
                    if (Local) velocity = Node.Rotation * velocity * scale;
                    up = velocity.Normalised;
                    if (up == Vector3.Zero) up = upward;
                    right = Vector3.Cross(up, at - eye).Normalised * size;
                    up *= size * Length + velocity.Length() * LengthBySpeed;
                    // what flies drags its picture behind it
                    at -= up / 2;
                    break;
                case ParticleLook.Lying:
                    right = Vector3.UnitX;
                    up = Vector3.UnitZ;
                    Roll(ref right, ref up, one.Turn);
                    right *= size;
                    up *= size;
                    break;
                case ParticleLook.Mesh:
                    var turn = Rotations.Around(new Vector3(one.Chance - 0.5f, one.Chance * 7 % 1 - 0.5f, one.Chance * 31 % 1 - 0.5f),
                        one.Turn + one.Chance * 360);
                    right = turn.Right * size;
                    up = turn.Up * size;
                    third = turn.Forward * size;
                    color = Extra;
                    break;
            }
            places[i] = new Instance(new Vector4(right.X, up.X, third.X, at.X), new Vector4(right.Y, up.Y, third.Y, at.Y),
                new Vector4(right.Z, up.Z, third.Z, at.Z), color);
        }

        var mesh = Look == ParticleLook.Mesh && Mesh ? Mesh : Shapes.Quad;
        for (var part = 0; part < mesh.PartCount; part++)
            view.AddMany(mesh, part, part < Materials.Length ? Materials[part] : Material, places.AsSpan(0, count), WorldBounds.Centre,
                Overrides);
    }

    static void Roll(ref Vector3 right, ref Vector3 up, float degrees)
    {
        if (degrees == 0) return;
        var (sin, cos) = MathF.SinCos(degrees * Angles.ToRadians);
        (right, up) = (right * cos + up * sin, up * cos - right * sin);
    }
}
