/*
 * Builds three armoured vehicles, each by one method that fills the House it is given; the table
 * All finds the method by name. Each method lofts a hull from ribs and then fastens plates, beams,
 * lamps and wheels to it. Humvee and Tigr share Cabin, Doors, Arches and the rib maker Low, while
 * Carrier shapes its own ribs and sides. Fittings repeat measures of the hull as plain numbers, so
 * a changed rib has to be followed up in them. In a finish such as "Cupola|iron" the text before
 * the bar is also the key in Pivots, and both must change together.
 */
namespace Lorvex.Art;

/// <summary>
/// Armoured cars, front to +z, as they left the works: who lets them rust or burn paints them over. Wheels, the mount and its gun are parts
/// of their own, named as the crew's seats expect them.
/// </summary>
static class Vehicles
{
    public static readonly Dictionary<string, Action<House>> All = new() { ["veh_btr80"] = Carrier, ["veh_m1114"] = Humvee,
        ["veh_tigr"] = Tigr };

    const string Green = "metal hull|army green", Sand = "metal hull|sand paint", Dark = "metal hull|dark iron",
        Glass = "metal hull|dark glass", Iron = "metal hull|iron";

    /// <summary>A cross-section of a hull: how far forward, and its right half from below upwards.</summary>
    readonly record struct Rib(float Z, params Vector2[] Half);

    /// <summary>
    /// Each half rib is closed into a ring: the right half upwards, then the same points backwards
    /// with x negated, so six points give a ring of twelve. Within one call the ribs have equally
    /// many points and run from back to front; keep to both when adding one.
    /// </summary>
    static void Hull(House car, string finish, params Rib[] ribs) =>
        car.Put(finish, Solids.Loft([.. ribs.Select(rib => (Vector3[])[.. rib.Half.Select(p => new Vector3(p, rib.Z)),
            .. rib.Half.Reverse().Select(p => new Vector3(-p.X, p.Y, rib.Z))])], crease: 12), loose: false);

    /// <summary>A flat side with corners a, b below and c, d above b and a, as seen from outside from left to right.</summary>
    readonly record struct Face(Vector3 A, Vector3 B, Vector3 C, Vector3 D)
    {
        /// <summary>
        /// The cross product points outwards only if the corners keep the order given above. With A
        /// and B swapped, and C and D too, it points inwards, and plates would sink into the side
        /// instead of standing on it.
        /// </summary>
        public Vector3 Outward => Vector3.Cross(D - A, B - A).Normalised;
        /// <summary>
        /// u runs from left to right and v from bottom to top, both as shares of the face from 0 to
        /// 1; out_ is a distance along the normal. On a face that narrows upwards, a fixed u
        /// therefore follows the slant.
        /// </summary>
        public Vector3 At(float u, float v, float out_ = 0) => Vector3.Lerp(Vector3.Lerp(A, B, u), Vector3.Lerp(D, C, u),
            v) + Outward * out_;

        /// <summary>A plate on it, such as a door, a pane or a hatch.</summary>
        public void Plate(House car, string finish, float left, float low, float right, float high, float thick = 0.02f)
        {
            var (a, b, c, d) = (At(left, low, thick), At(right, low, thick), At(right, high, thick), At(left, high, thick));
            car.Quad(finish, a, b, c, d, Outward);
            var inward = -Outward * thick;
            // The last argument tells the quad which way to look: the middle of this edge minus
            // the middle of the plate, (a + c) / 2, points away from the plate.
            foreach (var (p, q) in new[] { (a, b), (b, c), (c, d), (d, a) }) car.Quad(finish, p, q, q + inward, p + inward,
                (p + q - a - c) / 2);
        }
    }

    /// <summary>
    /// track is measured between the middles of the left and right tyres, and radius doubles as the
    /// height of the axle, so the wheels stand on y = 0. List axles from front to back, because
    /// their order numbers the parts.
    /// </summary>
    static void Wheels(House car, string paint, float radius, float wide, float track, params float[] axles)
    {
        for (var i = 0; i < axles.Length; i++)
            foreach (var side in new[] { -1, 1 })
            {
                // The first axle gives "Wheel 1L" and "Wheel 1R", the left one at negative x.
                var name = $"Wheel {i + 1}{(side < 0 ? 'L' : 'R')}";
                var (half, middle) = (wide / 2, new Vector3(side * track / 2, radius, axles[i]));
                // Lathed shapes have their axis along z. Turning by 90 or -90 lays it along x with
                // the positive end of the profile outwards on either side, so the hub of the rim
                // shows on both.
                var turn = Rotations.Euler(0, side * 90, 0);
                var tyre = Solids.Lathe(24, (radius * 0.56f, -half), (radius * 0.92f, -half), (radius * 0.985f, -half * 0.8f),
                    (radius * 0.985f, half * 0.8f), (radius * 0.92f, half), (radius * 0.56f, half), (radius * 0.52f, half * 0.6f));
                car.Put(name + "|rubber", tyre.Turn(turn).Move(middle), loose: false);
                for (var k = 0; k < 24; k++)
                {
                    // the lugs of the tread, to both sides in turn
                    var (sin, cos) = MathF.SinCos((k + 0.5f) * MathF.Tau / 24);
                    // Even lugs reach from -0.2 to 0.8 of half the tyre's width, odd ones from
                    // -0.8 to 0.2, so they overlap in the middle and alternate at the shoulders.
                    var (out_, x) = (new Vector3(0, cos, sin), k % 2 == 0 ? 0.3f : -0.3f);
                    car.Beam(name + "|rubber", middle + out_ * radius * 0.985f + new Vector3((x - 0.5f) * half, 0, 0),
                        middle + out_ * radius * 0.985f + new Vector3((x + 0.5f) * half, 0, 0), radius * 0.11f, radius * 0.05f, out_);
                }
                var rim = Solids.Lathe(16, (0, -half * 0.9f), (radius * 0.56f, -half * 0.9f), (radius * 0.56f, half * 0.75f),
                    (radius * 0.48f, half * 0.4f), (radius * 0.3f, half * 0.45f), (radius * 0.22f, half * 0.95f), (radius * 0.12f, half),
                    (0, half));
                car.Put(name + "|" + paint, rim.Turn(turn).Move(middle), loose: false);
                for (var k = 0; k < 8; k++)
                {
                    var (sin, cos) = MathF.SinCos(k * MathF.Tau / 8);
                    // The rim's face lies at about 0.42 of half the width where these bolts sit,
                    // so at 0.46 their roots are sunk into it and their heads stand out.
                    car.Put(name + "|iron", Solids.Cylinder(radius * 0.035f, 0.03f,
                        6).Turn(turn).Move(middle + new Vector3(side * half * 0.46f, cos * radius * 0.4f, sin * radius * 0.4f)));
                }
                // A wheel turns about its own middle. The second value names the part that carries
                // this one, and is null for a wheel, which hangs on the vehicle itself.
                car.Pivots[name] = (middle, null);
            }
    }

    static void Lamp(House car, Vector3 at, float radius)
    {
        car.Put(Iron, Solids.Cylinder(radius, 0.09f, 14).Move(at));
        // The housing is 0.09 long, so its front is at 0.045; the lens, centred at 0.046, pokes
        // out by 0.006 and is not hidden inside.
        car.Put("metal hull|white iron", Solids.Cylinder(radius * 0.86f, 0.01f, 14).Move(at + new Vector3(0, 0, 0.046f)));
    }

    /// <summary>Eight wheels, a boat's bow, a small turret.</summary>
    static void Carrier(House car)
    {
        // Six points from the floor up: the narrowed floor, the foot of the side, the top of the
        // lower side, the waist, a band 0.14 high that stands upright, and the edge of the roof.
        Rib At(float z, float low, float belly, float waist, float edge, float high, float roof) =>
            new(z, new(belly * 0.8f, low), new(belly, low + 0.1f), new(belly + 0.03f, edge - 0.08f), new(waist, edge),
                new(waist, edge + 0.14f), new(roof, high));
        // The ribs at -2.7 and 1.55 have the same section, which keeps the long side between them
        // flat. The plates on the upper side below rely on that.
        Hull(car, Green,
            At(-3.72f, 0.95f, 0.85f, 1.2f, 1.22f, 1.5f, 1.02f), At(-3.5f, 0.6f, 0.86f, 1.36f, 1.2f, 1.82f, 1.06f),
                At(-2.7f, 0.5f, 0.86f, 1.45f, 1.18f, 2.0f, 1.08f),
            At(1.55f, 0.5f, 0.86f, 1.45f, 1.18f, 2.0f, 1.08f), At(2.25f, 0.5f, 0.86f, 1.42f, 1.18f, 1.94f, 1.02f),
                At(3.05f, 0.6f, 0.86f, 1.34f, 1.14f, 1.52f, 1.06f), At(3.8f, 0.96f, 0.84f, 1.14f, 1.08f, 1.24f, 1.06f));
        Wheels(car, "army green", 0.56f, 0.35f, 2.42f, 2.2f, 0.85f, -0.68f, -2.03f);
        foreach (var side in new[] { -1, 1 })
        {
            // the upper side leans inwards: doors between the wheels, ports to shoot from, boxes behind
            Vector3 On(float z, float v) => new(side * (1.45f - 0.37f * v), 1.32f + 0.68f * v, z);
            // The corners start from the other end on the left side, since seen from outside the
            // front is then on the left; otherwise Outward would point into the hull.
            var upper = side < 0 ? new Face(On(1.5f, 0), On(-2.7f, 0), On(-2.7f, 1), On(1.5f, 1))
                : new Face(On(-2.7f, 0), On(1.5f, 0), On(1.5f, 1), On(-2.7f, 1));
            // Turns a z into a share of the face, whose length is 1.5 + 2.7 = 4.2. For z = 0.42
            // that is 0.26 on the left side and 0.74 on the right. The order of two ends thus
            // flips with the side, and Plate sorts them with Min and Max.
            float U(float z) => side < 0 ? (1.5f - z) / 4.2f : (z + 2.7f) / 4.2f;
            void Plate(string finish, float from, float to, float low, float high, float thick) =>
                upper.Plate(car, finish, MathF.Min(U(from), U(to)), low, MathF.Max(U(from), U(to)), high, thick);
            Plate(Green, 0.42f, -0.28f, 0.06f, 0.94f, 0.03f);
            // A dark line down the middle of the door, 0.005 proud of it, makes it look like two
            // leaves.
            Plate(Dark, 0.09f, 0.05f, 0.1f, 0.9f, 0.035f);
            foreach (var z in new[] { 1.15f, 0.75f, -0.75f, -1.3f, -1.85f })
            {
                Plate(Green, z + 0.13f, z - 0.13f, 0.35f, 0.66f, 0.05f);
                Plate(Dark, z + 0.05f, z - 0.05f, 0.43f, 0.58f, 0.055f);
            }
            car.Block(Green, new(side * 1.2f - 0.14f, 1.62f, -3.3f), new(side * 1.2f + 0.14f, 1.86f, -2.3f));
            car.Rod(Iron, new(side * 1.3f, 1.55f, -2.2f), new(side * 1.32f, 1.5f, -3.62f), 0.09f, 12);
            car.Rod(Iron, new(side * 1.12f, 2.03f, 1.3f), new(side * 1.12f, 2.03f, -1.9f), 0.014f, 6);
            // mudguards over the gaps, a step, hooks
            for (var i = 0; i < 2; i++) car.Block(Green, new(side * 1.16f - 0.24f, 1.12f, 0.72f - i * 2.9f),
                new(side * 1.16f + 0.24f, 1.17f, 2.32f - i * 2.9f));
            car.Beam(Iron, new(side * 1.3f, 0.78f, 0.28f), new(side * 1.3f, 0.78f, -0.1f), 0.18f, 0.03f);
            car.Rod(Iron, new(side * 0.6f, 0.9f, 3.72f), new(side * 0.6f, 0.84f, 3.88f), 0.035f);
            Lamp(car, new(side * 0.98f, 1.44f, 3.22f), 0.1f);
            // the driver and his commander look out here
            car.Block(Glass, new(side * 0.5f - 0.28f, 1.72f, 2.62f), new(side * 0.5f + 0.28f, 1.9f, 2.72f));
            car.Put(Green, Solids.Cylinder(0.29f, 0.05f, 16).Turn(90, 0, 0).Move(side * 0.5f, 2.03f, 1.95f));
            car.Block(Glass, new(side * 0.5f - 0.1f, 2.0f, 2.2f), new(side * 0.5f + 0.1f, 2.09f, 2.3f));
            foreach (var z in new[] { -0.7f, -1.5f }) car.Block(Green, new(side * 0.52f - 0.36f, 2.0f, z - 0.33f),
                new(side * 0.52f + 0.36f, 2.04f, z + 0.33f));
        }
        // the board against the waves, folded on the bow
        car.Beam(Green, new(0, 1.34f, 3.58f), new(0, 1.62f, 2.98f), 1.7f, 0.035f, new Vector3(0, 1, 0.5f));
        car.Block(Green, new(-0.85f, 2.0f, -3.0f), new(0.85f, 2.06f, -2.25f));
        // The slats rise from 2.055 to 2.07 through a cover whose top is at 2.06, so only their
        // upper 0.01 shows.
        for (var i = 0; i < 7; i++) car.Block(Dark, new(-0.7f, 2.055f, -2.95f + i * 0.1f), new(0.7f, 2.07f, -2.9f + i * 0.1f));

        // The foot of the dome is 0.05 below its origin at 2.02, which sinks it into the roof at
        // 2.0 and leaves no gap.
        car.Put("Cupola|army green", Solids.Lathe(20, (0, -0.05f), (0.7f, -0.05f), (0.69f, 0.03f), (0.38f, 0.36f), (0, 0.38f)).Turn(-90, 0,
            0).Move(0, 2.02f, 1.0f), loose: false);
        for (var i = 0; i < 6; i++) car.Rod("Cupola|iron", new(-0.42f + i * 0.17f, 2.16f, 0.5f), new(-0.42f + i * 0.17f, 2.3f, 0.28f),
            0.045f);
        car.Block("Cupola|dark iron", new(0.2f, 2.26f, 1.26f), new(0.4f, 2.38f, 1.42f));
        car.Rod("Turret|army green", new(-0.05f, 2.2f, 1.35f), new(-0.05f, 2.21f, 2.0f), 0.055f, 12);
        car.Rod("Turret|iron", new(-0.05f, 2.21f, 2.0f), new(-0.05f, 2.23f, 2.75f), 0.028f, 10);
        car.Rod("Turret|iron", new(0.12f, 2.18f, 1.35f), new(0.12f, 2.19f, 1.95f), 0.016f);
        car.Pivots["Cupola"] = (new(0, 2.02f, 1.0f), null);
        // The gun is carried by the cupola, so it follows when that turns and adds its own
        // movement about a point near the rear of the barrel. Pivots are written in the vehicle's
        // coordinates, like the shapes, not relative to the carrier.
        car.Pivots["Turret"] = (new(0, 2.18f, 1.4f), "Cupola");
        // One box from 0.5 to 2.0 in height, the hull's floor and roof; wheels and cupola are left
        // out of it.
        car.Stop(Green, new(0, 1.25f, 0), new(2.8f, 1.5f, 7.2f));
    }

    /// <summary>The cabin of an armoured car: sides that lean inwards, thick panes in frames, doors.</summary>
    /// <param name="plan">Half the width at the sill and at the roof; height of the sill and of the roof.</param>
    /// <param name="ends">Where it begins below and above in front, and behind.</param>
    /// <param name="panes">From and to along the side, 0 in front.</param>
    static void Cabin(House car, string paint, (float Low, float High, float Sill, float Roof) plan,
        (float Low, float High, float BackHigh, float BackLow) ends, params (float From, float To)[] panes)
    {
        Vector3 Low(int side, float z) => new(side * plan.Low, plan.Sill, z);
        Vector3 High(int side, float z) => new(side * plan.High, plan.Roof, z);
        // The order matters: 0 and 1 are the right and left sides, 2 the front, 3 the back, and
        // the panes below pick their face by this number. There is no floor, as the cabin stands
        // on the hull.
        Face[] faces =
        [
            new(Low(1, ends.Low), Low(1, ends.BackLow), High(1, ends.BackHigh), High(1, ends.High)),
                new(Low(-1, ends.BackLow), Low(-1, ends.Low), High(-1, ends.High), High(-1, ends.BackHigh)),
            new(Low(-1, ends.Low), Low(1, ends.Low), High(1, ends.High), High(-1, ends.High)),
                new(Low(1, ends.BackLow), Low(-1, ends.BackLow), High(-1, ends.BackHigh), High(1, ends.BackHigh)),
        ];
        // The direction handed to each quad runs from the middle of the cabin's foot to the middle
        // of the face's lower edge, so it points outwards whatever the order of the corners.
        foreach (var face in faces) car.Quad(paint, face.A, face.B, face.C, face.D,
            (face.A + face.B) / 2 - new Vector3(0, plan.Sill, (ends.Low + ends.BackLow) / 2));
        car.Quad(paint, High(-1, ends.High), High(1, ends.High), High(1, ends.BackHigh), High(-1, ends.BackHigh), Vector3.UnitY);
        foreach (var (from, to) in panes)
            for (var side = 0; side < 2; side++)
            {
                // Face 0 begins in front, but face 1 begins at the back, so the shares are
                // mirrored there: a pane from 0.1 to 0.42 becomes 0.58 to 0.9 and ends up opposite
                // its twin.
                var (left, right) = side == 0 ? (from, to) : (1 - to, 1 - from);
                Pane(faces[side], left, 0.2f, right, 0.84f);
            }
        // Each frame reaches 0.015 beyond its pane, so the two frames meet exactly at 0.5, in the
        // middle of the windscreen.
        Pane(faces[2], 0.07f, 0.14f, 0.485f, 0.88f);
        Pane(faces[2], 0.515f, 0.14f, 0.93f, 0.88f);
        Pane(faces[3], 0.3f, 0.3f, 0.7f, 0.8f);

        void Pane(Face face, float left, float low, float right, float high)
        {
            // If the normal points into the cabin, the face is turned round by swapping left and
            // right corners, and the shares are mirrored with it. The pane stays in its place, but
            // now stands on the outer side.
            if (Vector3.Dot(face.Outward, (face.A + face.B) / 2 - new Vector3(0, plan.Sill, (ends.Low + ends.BackLow) / 2)) < 0) (face,
                left, right) = (new(face.B, face.A, face.D, face.C), 1 - right, 1 - left);
            // The borders are shares, not lengths: on a side 2.57 long and 0.68 high, 0.015 and
            // 0.05 both come to between 3 and 4 centimetres.
            face.Plate(car, paint, left - 0.015f, low - 0.05f, right + 0.015f, high + 0.05f, 0.025f);
            face.Plate(car, Glass, left, low, right, high, 0.03f);
        }
    }

    /// <summary>Doors below the panes: a seam, hinges and a handle.</summary>
    static void Doors(House car, float half, float low, float high, params (float Front, float Back)[] doors)
    {
        foreach (var side in new[] { -1, 1 })
            foreach (var (front, back) in doors)
            {
                foreach (var z in new[] { front, back }) car.Beam(Dark, new(side * half, low, z), new(side * half, high, z), 0.018f, 0.012f,
                    new(side, 0, 0));
                car.Beam(Dark, new(side * half, low, front), new(side * half, low, back), 0.012f, 0.018f);
                foreach (var y in new[] { low + 0.12f, high - 0.1f }) car.Beam(Iron, new(side * (half + 0.01f), y, front + 0.02f),
                    new(side * (half + 0.01f), y, front - 0.12f), 0.03f, 0.05f);
                car.Beam(Iron, new(side * (half + 0.02f), high - 0.12f, back + 0.08f),
                    new(side * (half + 0.02f), high - 0.12f, back + 0.24f), 0.03f, 0.03f);
            }
    }

    /// <summary>Arches over the wheels: dark inside, with a lip.</summary>
    static void Arches(House car, string paint, float half, float radius, float height, params float[] axles)
    {
        foreach (var axle in axles)
            foreach (var side in new[] { -1, 1 })
            {
                Vector3 At(float angle, float reach) => new(side * half, height + MathF.Sin(angle) * reach,
                    axle + MathF.Cos(angle) * reach);
                for (var i = 0; i < 10; i++)
                {
                    // Ten steps cover slightly more than a half circle. The first starts at -0.15,
                    // and the last is stretched by 0.3 to end at pi + 0.15, so the arch comes down
                    // below the axle's height on both ends.
                    var (a, b) = (MathF.PI * i / 10 - 0.15f, MathF.PI * (i + 1) / 10 - 0.15f + (i == 9 ? 0.3f : 0));
                    // A reach of 0 puts both inner corners on the centre, so each quad is a slice
                    // of a fan. The shift of 0.012 lifts the dark disc clear of the hull: 1.05 +
                    // 0.012 against 1.06 on the Humvee.
                    car.Quad(Dark, At(a, 0) + new Vector3(side * 0.012f, 0, 0), At(a, radius) + new Vector3(side * 0.012f, 0, 0),
                        At(b, radius) + new Vector3(side * 0.012f, 0, 0), At(b, 0) + new Vector3(side * 0.012f, 0, 0), new(side, 0, 0));
                    car.Beam(paint, At(a, radius + 0.02f), At(b, radius + 0.02f), 0.09f, 0.035f, new(0, MathF.Sin(a), MathF.Cos(a)));
                }
            }
    }

    /// <summary>
    /// A rib with four points a half: a floor drawn in to 0.82 of the width, an upright side, and a
    /// top edge bevelled by 0.05. Cabin has a local Low of its own, which is a different thing.
    /// </summary>
    static Rib Low(float z, float low, float wide, float high) => new(z, new(wide * 0.82f, low), new(wide, low + 0.12f),
        new(wide, high - 0.05f), new(wide - 0.05f, high));

    static void Humvee(House car)
    {
        Hull(car, Sand, Low(-2.4f, 0.72f, 1.0f, 1.16f), Low(-2.3f, 0.6f, 1.06f, 1.2f), Low(1.0f, 0.5f, 1.06f, 1.24f),
            Low(2.25f, 0.62f, 1.0f, 1.08f), Low(2.42f, 0.7f, 0.95f, 1.02f));
        Cabin(car, Sand, (1.04f, 0.86f, 1.2f, 1.86f), (1.12f, 0.72f, -1.35f, -1.45f), (0.1f, 0.42f), (0.52f, 0.82f));
        // the slanting back over the load
        Hull(car, Sand, new(-2.36f, new(0.98f, 1.14f), new(0.96f, 1.22f)), new(-1.4f, new(1.03f, 1.14f), new(0.87f, 1.82f)));
        Doors(car, 1.065f, 0.66f, 1.16f, (0.98f, -0.12f), (-0.2f, -1.15f));
        // Arches and Wheels must get the same axles. The arch's radius, 0.56, leaves room around a
        // wheel of 0.47.
        Arches(car, Sand, 1.05f, 0.56f, 0.5f, 1.65f, -1.68f);
        Wheels(car, "sand paint", 0.47f, 0.32f, 1.86f, 1.65f, -1.68f);
        for (var i = 0; i < 7; i++) car.Block(Dark, new(-0.5f + i * 0.15f, 0.78f, 2.42f), new(-0.42f + i * 0.15f, 0.99f, 2.44f));
        foreach (var side in new[] { -1, 1 })
        {
            Lamp(car, new(side * 0.75f, 0.9f, 2.42f), 0.09f);
            car.Block(Iron, new(side * 1.18f - 0.1f, 1.36f, 0.82f), new(side * 1.18f + 0.1f, 1.62f, 0.88f));
            car.Block(Dark, new(side * 0.45f - 0.3f, 1.15f, 1.3f), new(side * 0.45f + 0.3f, 1.185f, 1.75f));
        }
        car.Beam(Iron, new(-0.95f, 0.62f, 2.5f), new(0.95f, 0.62f, 2.5f), 0.12f, 0.14f);
        car.Rod(Iron, new(0.98f, 1.2f, -2.1f), new(0.98f, 2.1f, -2.1f), 0.05f, 10);
        // a ring with shields around the gunner
        car.Put("Cupola|sand paint", Solids.Lathe(20, (0.42f, 0), (0.5f, 0), (0.5f, 0.08f), (0.42f, 0.08f), (0.42f, 0)).Turn(-90, 0,
            0).Move(0, 1.87f, -0.3f), loose: false);
        // The front shields cover x from 0.16 to 0.52 on either side and leave a gap of 0.32 for
        // the gun. The other two are turned by 90 to run along the sides.
        foreach (var (x, z, yaw, wide) in new[] { (-0.34f, 0.2f, 0f, 0.36f), (0.34f, 0.2f, 0, 0.36f), (-0.56f, -0.25f, 90, 0.8f),
            (0.56f, -0.25f, 90, 0.8f) })
            car.Put("Cupola|sand paint", Solids.Box(wide, 0.52f, 0.02f, 0.004f).Turn(0, yaw, 0).Move(x, 2.2f, z), loose: false);
        car.Rod("M2|iron", new(0, 2.18f, 0.05f), new(0, 2.18f, 0.5f), 0.05f, 10);
        car.Rod("M2|iron", new(0, 2.18f, 0.5f), new(0, 2.18f, 1.25f), 0.021f, 10);
        car.Block("M2|iron", new(-0.05f, 2.1f, -0.45f), new(0.05f, 2.24f, 0.1f));
        car.Block("M2|army green", new(-0.24f, 2.08f, -0.15f), new(-0.07f, 2.24f, 0.12f));
        car.Pivots["Cupola"] = (new(0, 1.87f, -0.3f), null);
        car.Pivots["M2"] = (new(0, 2.14f, 0), "Cupola");
        car.Stop(Sand, new(0, 1.15f, 0), new(2.1f, 1.2f, 4.8f));
    }

    static void Tigr(House car)
    {
        Hull(car, Green, Low(-2.72f, 0.78f, 1.04f, 1.34f), Low(-2.6f, 0.66f, 1.12f, 1.38f), Low(1.15f, 0.58f, 1.12f, 1.42f),
            Low(2.45f, 0.68f, 1.04f, 1.3f), Low(2.66f, 0.78f, 0.96f, 1.2f));
        Cabin(car, Green, (1.1f, 0.92f, 1.38f, 2.18f), (1.28f, 0.85f, -2.55f, -2.64f), (0.09f, 0.3f), (0.37f, 0.58f), (0.68f, 0.88f));
        Doors(car, 1.125f, 0.78f, 1.34f, (1.1f, 0.12f), (0.04f, -0.95f));
        Arches(car, Green, 1.11f, 0.62f, 0.56f, 1.72f, -1.58f);
        Wheels(car, "army green", 0.53f, 0.34f, 1.9f, 1.72f, -1.58f);
        for (var i = 0; i < 5; i++) car.Block(Dark, new(-0.55f, 0.86f + i * 0.065f, 2.64f), new(0.55f, 0.895f + i * 0.065f, 2.68f));
        foreach (var side in new[] { -1, 1 })
        {
            Lamp(car, new(side * 0.78f, 1.02f, 2.64f), 0.1f);
            car.Block(Iron, new(side * 1.28f - 0.1f, 1.55f, 1.0f), new(side * 1.28f + 0.1f, 1.85f, 1.06f));
            car.Beam(Iron, new(side * 1.12f, 0.55f, 1.05f), new(side * 1.12f, 0.55f, -0.95f), 0.2f, 0.04f);
            // Here side does not mean left and right: it places two hatches one behind the other,
            // at z = -0.3 and -1.5.
            car.Put(Green, Solids.Cylinder(0.36f, 0.05f, 18).Turn(90, 0, 0).Move(0, 2.2f, side * 0.6f - 0.9f));
        }
        car.Beam(Iron, new(-1.02f, 0.68f, 2.74f), new(1.02f, 0.68f, 2.74f), 0.14f, 0.2f);
        // the spare wheel on the back door
        car.Put("metal hull|rubber", Solids.Lathe(20, (0.28f, -0.15f), (0.49f, -0.15f), (0.52f, -0.1f), (0.52f, 0.1f), (0.49f, 0.15f),
            (0.28f, 0.15f), (0.25f, 0)).Move(0.2f, 1.42f, -2.86f), loose: false);
        car.Put(Green, Solids.Cylinder(0.28f, 0.2f, 16).Move(0.2f, 1.42f, -2.84f));
        car.Rod(Iron, new(-0.8f, 2.18f, -2.3f), new(-0.82f, 3.9f, -2.5f), 0.008f, 5);
        car.Stop(Green, new(0, 1.35f, 0), new(2.2f, 1.6f, 5.3f));
    }
}
