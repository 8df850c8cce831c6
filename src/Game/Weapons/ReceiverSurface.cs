namespace Lorvex;

/// <summary>How far a weapon's receiver reaches in some box, without its iron sights: there things are fixed to it.</summary>
static class ReceiverSurface
{
    /// <summary>What of it lies within these limits along x and z; empty where there is nothing.</summary>
    public static Bounds Within(LXWeaponDef weapon, Vector2 x, Vector2 z, float below = float.MaxValue)
    {
        if (weapon.Kit is not { Receiver: { } receiver } kit) return Bounds.None;
        var offset = kit.Pieces[0].Position;
        return Within(LXMods.IronCut(receiver, offset, weapon), offset, x, z, below);
    }

    public static Bounds Within(Mesh mesh, Vector3 offset, Vector2 x, Vector2 z, float below)
    {
        var found = Bounds.None;
        Span<Vector3> corners = stackalloc Vector3[12], cut = stackalloc Vector3[12];
        foreach (var part in mesh.Parts)
            for (var i = 0; i + 2 < part.Length; i += 3)
            {
                for (var k = 0; k < 3; k++) corners[k] = mesh.Positions[part[i + k]] + offset;
                // the corners alone don't say it: a long flat rail has them only at its ends
                var count = Clip(corners, 3, cut, Vector3.UnitX, x.X);
                count = Clip(cut, count, corners, -Vector3.UnitX, -x.Y);
                count = Clip(corners, count, cut, Vector3.UnitZ, z.X);
                count = Clip(cut, count, corners, -Vector3.UnitZ, -z.Y);
                count = Clip(corners, count, cut, -Vector3.UnitY, -below);
                foreach (var corner in cut[..count]) found.Add(corner);
            }
        return found;
    }

    /// <summary>Keeps what lies at least so far along a direction.</summary>
    internal static int Clip(ReadOnlySpan<Vector3> corners, int count, Span<Vector3> into, Vector3 way, float least)
    {
        var kept = 0;
        for (var i = 0; i < count; i++)
        {
            var here = corners[i];
            var next = corners[(i + 1) % count];
            var inside = Vector3.Dot(here, way) - least;
            var nextInside = Vector3.Dot(next, way) - least;
            if (inside >= 0) into[kept++] = here;
            if (inside >= 0 != nextInside >= 0) into[kept++] = Vector3.Lerp(here, next, inside / (inside - nextInside));
        }
        return kept;
    }
}
