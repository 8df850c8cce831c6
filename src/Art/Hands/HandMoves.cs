/*
 * Bakes one model of animation clips for each weapon, and one still clip for the foregrip. Build
 * first makes a Held, whose constructor fits both hands to the weapon at rest and keeps a pose for
 * each place where they can stay. Play then samples a script at even steps from 0 to 1 through
 * Held.At and turns the poses into tracks. The fitted grips are only read after the constructor,
 * so one Held serves all of a weapon's clips. Hands on the magazine or bolt are placed by that
 * piece's motion at the same moment, which keeps them on it.
 */
namespace Lorvex.Art;

/// <summary>
/// How the player's hands hold and reload each weapon: key poses that are fitted to its form, then played as a clip. A clip moves
/// the weapon, its pieces, the wrists "Left" and "Right" as the weapon sees them, and the fingers.
/// </summary>
static class HandMoves
{
    /// <summary>Keys in each clip; it is as long as what it shows.</summary>
    const int Keys = 100;

    [Recipes]
    static IEnumerable<Recipe> Recipes() =>
    [
        .. Armoury.All.Select(weapon => new Recipe("Lorvex/Vask/Moves/" + weapon.Id, work => work.Save(Build(weapon)), 1.2f)),
        new("Lorvex/Vask/Moves/foregrip", work => work.Save(Foregrip())),
    ];

    /// <summary>The left hand around a grip below the handguard, as that grip sees it.</summary>
    static Model Foregrip()
    {
        // Only the grip's own triangles count, so the pose is in the grip's coordinates. Parts
        // without a mesh are dropped first because Triangles reads Mesh unchecked.
        var grip = Attachments.Grip().ToModel(_ => null).Parts.Where(part => part.Mesh != null).SelectMany(Held.Triangles);
        var hand = new Grasp(grip).Left(new(new(-0.004f, -0.048f, -0.014f), new(-0.12f, -0.1f, 0.98f), new(0.95f, 0, 0.3f), 38));
        var clip = new Clip { Name = "hold", Length = 1, FrameRate = 1, Loops = false, Tracks = [.. Tracks("Left", [hand])] };
        return new Model { Clips = [clip] };
    }

    static Model Build(Weapon weapon)
    {
        var held = new Held(weapon.Build().ToModel(_ => null), weapon.Hands);
        var (partial, empty, cycle) = weapon.Hands;
        // A script with nothing but a name, sampled at time 0 alone, gives the resting hold. A
        // cycle can be null, and then its clip is left out; otherwise it gets half the keys, 50.
        var model = new Model { Clips = [Play(new Script("hold"), held, 1), Play(partial, held, Keys), Play(empty, held, Keys)] };
        if (cycle != null) model.Clips.Add(Play(cycle, held, Keys / 2));
        return model;
    }

    static Clip Play(Script script, Held weapon, int keys)
    {
        // Times run from 0 to 1 with both ends included: of 100 keys, key 99 gives 99 / 99 = 1. A
        // single key is caught apart, since 0 / 0f is NaN and would match no stay in Held.At.
        var poses = Enumerable.Range(0, keys).Select(key => keys == 1 ? 0 : key / (keys - 1f))
            .Select(time => weapon.At(script, time)).ToArray();
        var tracks = new List<Clip.Track> { Track("Weapon", pose => pose.Weapon) };
        if (weapon.Load != null) tracks.Add(Track(weapon.Load.Name, pose => pose.Magazine));
        if (weapon.Bolt != null) tracks.Add(Track("Bolt", pose => pose.Bolt));
        tracks.AddRange(Tracks("Left", [.. poses.Select(pose => pose.Left)]));
        tracks.AddRange(Tracks("Right", [.. poses.Select(pose => pose.Right)]));
        // A rate of keys - 1 makes the steps fill Length 1 exactly, so 100 keys play at 99 a
        // second. The lone key would give a rate of 0, which Max lifts to 1.
        return new Clip { Name = script.Name, Length = 1, FrameRate = Math.Max(keys - 1, 1), Loops = false, Tracks = [.. tracks] };

        Clip.Track Track(string name, Func<Held.Pose, (Vector3 Place, Quaternion Turn)> of) =>
            new(name, [.. poses.Select(pose => of(pose).Turn)], [.. poses.Select(pose => of(pose).Place)]);
    }

    /// <summary>
    /// Needs 15 joints in each hand, in threes from thumb to pinky: joint 7 has 7 / 3 = 2, Middle,
    /// and 7 % 3 + 1 = 2, so LeftHandMiddle2. Finger joints get turns but no places; only the wrist
    /// is moved.
    /// </summary>
    static IEnumerable<Clip.Track> Tracks(string side, HandPose[] hands)
    {
        yield return new(side, [.. hands.Select(hand => hand.Turn)], [.. hands.Select(hand => hand.Wrist)]);
        for (var joint = 0; joint < 15; joint++)
        {
            var place = joint;
            var name = new[] { "Thumb", "Index", "Middle", "Ring", "Pinky" }[joint / 3];
            yield return new($"{side}Hand{name}{joint % 3 + 1}", [.. hands.Select(hand => hand.Joints[place])], []);
        }
    }

    /// <summary>A weapon, and how both hands lie wherever they can be on it.</summary>
    sealed class Held
    {
        public readonly record struct Pose((Vector3, Quaternion) Weapon, (Vector3, Quaternion) Magazine, (Vector3, Quaternion) Bolt,
            HandPose Left, HandPose Right);

        public readonly Handling Handling;

        /// <summary>What is loaded: a magazine, a shell or a grenade.</summary>
        public readonly Model.Part? Load, Bolt;

        /// <summary>
        /// Poses in the weapon's coordinates, as they lie while magazine and bolt are at rest. A
        /// script may send a hand only to a stay that the constructor fills for that hand, because
        /// the lookup has no fallback.
        /// </summary>
        readonly Dictionary<Stay, HandPose> left = [], right = [];
        readonly float travel, bore;

        /// <summary>Magazines tip over this edge.</summary>
        readonly Vector3 edge;

        /// <summary>
        /// The order matters: a pistol's support hand closes around the trigger hand, so the right
        /// grip comes first, and the pouch pose must exist before a weapon without a load borrows
        /// it. The model must have the points Muzzle and Support; Trigger and BoltTravel have
        /// defaults.
        /// </summary>
        public Held(Model model, Handling handling)
        {
            Handling = handling;
            Load = model.Parts.Find(part => part.Name is "Magazine" or "Round");
            Bolt = model.Parts.Find(part => part.Name == "Bolt");
            travel = model.Numbers.GetValueOrDefault("BoltTravel", 0.09f);
            bore = model.Points["Muzzle"].Y;
            var whole = model.Parts.Where(part => part is { Mesh: not null, Name: not "Case" }).SelectMany(Triangles).ToArray();
            var support = model.Points["Support"];

            var trigger = model.Points.GetValueOrDefault("Trigger", new(0, 0.008f, 0.053f));
            var grip = new Grasp(whole).Right(handling.Pistol
                // its back lies in the fork of the hand, in line with the arm
                ? new(new(0.010f, -0.028f, -0.026f), new(0.42f, -0.30f, 0.86f), new(-0.82f, 0, 0.57f), 38, trigger)
                : new(new(0.004f, -0.026f, -0.014f), new(0.12f, -0.30f, 0.95f), new(-0.95f, 0, 0.3f), 38, trigger));
            right[Stay.Trigger] = grip;
            left[Stay.Support] = handling.Pistol
                // around the fingers of the other one
                ? new Grasp([.. whole, .. Flesh(grip)])
                    .Left(new(new(-0.01f, -0.045f, 0.012f), new(0.45f, -0.42f, 0.8f), new(0.9f, 0.1f, -0.42f), 20))
                : new Grasp(whole).Left(new(support + new Vector3(-0.008f, 0, 0), new(0.74f, 0.06f, 0.66f), new(0.32f, 0.94f, -0.1f), 30));
            // Release is divided by 1000 to reach the model's unit: 35 becomes 0.035.
            left[Stay.Release] = new Grasp(whole)
                .Left(new(handling.Release / 1000, new(0.15f, 0.5f, 0.85f), new(1, -0.1f, 0), 0, Most: 20));

            // There are no triangles to close on, so the reach alone decides this pose, and the
            // right hand takes its mirror image.
            var loose = new Reach(new(-0.14f, -0.36f, -0.06f), new(0.1f, -0.9f, 0.3f), new(0.7f, 0, 0.5f), 25, Most: 40, Touches: false);
            left[Stay.Pouch] = new Grasp([]).Left(loose);
            right[Stay.Pouch] = new Grasp([]).Right(loose.Mirrored);
            if (Load != null)
            {
                // The box is measured in the part's own coordinates, so Position is added to bring
                // its centre and edge into the weapon's.
                var box = Load.Mesh!.Bounds;
                var at = Load.Position + box.Centre;
                var triangles = new Grasp(Triangles(Load));
                edge = Load.Position + new Vector3(0, box.Max.Y, box.Max.Z);
                // long ones are taken by their lower half, from the side
                left[Stay.Magazine] = triangles.Left(handling.Lies
                    ? new(at - new Vector3(0.5f, 0.3f, 0.33f) * box.Size, new(0.2f, 0.8f, 0.55f), new(1, -0.2f, 0), 20)
                    : new(at + new Vector3(-box.Size.X / 2, -box.Size.Y * 0.12f, 0), new(0.12f, 0.16f, 0.97f), new(1, 0.12f, 0), 30));
                right[Stay.Magazine] = triangles.Right(new(at + new Vector3(0.01f, box.Size.Y / 2, 0), new(-0.5f, -0.2f, 0.8f),
                    new(-0.2f, -0.95f, 0), 20));
            }
            else left[Stay.Magazine] = left[Stay.Pouch];
            if (Bolt != null)
            {
                // The corner farthest out along X is taken as the end of the handle, and the hand
                // reaches for a point a little beyond it.
                var knob = Triangles(Bolt).Select(t => t.A).MaxBy(p => p.X);
                right[Stay.Bolt] = new Grasp(Triangles(Bolt))
                    .Right(new(knob + new Vector3(0.012f, 0.006f, -0.028f), new(-0.30f, 0.1f, 0.95f), new(-0.8f, -0.5f, 0), 20));
            }
            else right[Stay.Bolt] = grip;
        }

        /// <summary>
        /// Indices come in threes, one triangle each. Only the part's position is applied, no turn,
        /// and the part must have a mesh.
        /// </summary>
        internal static IEnumerable<(Vector3 A, Vector3 B, Vector3 C)> Triangles(Model.Part part) =>
            part.Mesh!.Parts.SelectMany(corners => corners.Chunk(3))
                .Select(t => (part.Position + part.Mesh.Positions[t[0]], part.Position + part.Mesh.Positions[t[1]],
                    part.Position + part.Mesh.Positions[t[2]]));

        /// <summary>A right hand as a thing that can be held.</summary>
        static IEnumerable<(Vector3, Vector3, Vector3)> Flesh(HandPose hand)
        {
            // The hand is rebuilt from tubes, one from the wrist to each finger's root and one for
            // each joint. Turns add up along a finger, so a bone's rest offset is turned by the
            // wrist and by the joints up to its own; bone 4 only marks the tip.
            var shape = new Shape();
            var wrist = Skeleton.At("RightHand");
            var names = new[] { "Thumb", "Index", "Middle", "Ring", "Pinky" };
            for (var finger = 0; finger < 5; finger++)
            {
                var (at, turn) = (hand.Wrist + hand.Turn * (Skeleton.At($"RightHand{names[finger]}1") - wrist), hand.Turn);
                shape.Add(Solids.Sweep([hand.Wrist, at], Round(0.014f)));
                for (var joint = 0; joint < 3; joint++)
                {
                    turn *= hand.Joints[finger * 3 + joint];
                    var next = at + turn * (Skeleton.At($"RightHand{names[finger]}{joint + 2}")
                        - Skeleton.At($"RightHand{names[finger]}{joint + 1}"));
                    shape.Add(Solids.Sweep([at, next], Round(0.010f)));
                    at = next;
                }
            }
            return shape.Parts.Values.SelectMany(part => part.Chunk(3))
                .Select(t => (shape.Corners[t[0]].Position, shape.Corners[t[1]].Position, shape.Corners[t[2]].Position));

            static Vector2[] Round(float radius) =>
                [.. Enumerable.Range(0, 8).Select(i => new Vector2(MathF.Cos(i * MathF.Tau / 8), MathF.Sin(i * MathF.Tau / 8)) * radius)];
        }

        // ---- at one moment ----

        public Pose At(Script script, float time)
        {
            var (by, turn) = script.Magazine[time];
            var pivot = Handling.Rocks ? edge : Load?.Position ?? default;
            // Place is chosen so that the pivot itself only shifts: turn * pivot + Place = pivot +
            // by. Without a shift the pivot stays put, whatever the turn.
            var magazine = (Place: pivot + by - turn * pivot, Turn: turn);
            var (open, up) = script.Bolt[time];
            // its handle turns about the bore
            var axis = new Vector3(0, bore, 0);
            // An X of 0.001 opens the bolt fully: 0.001 * 1000 * 0.09 = 0.09 back along Z with the
            // default travel.
            var bolt = (Place: axis - up * axis - Vector3.UnitZ * (open.X * 1000 * travel), Turn: up);
            // Moved tells where a part's own origin lands, which the tracks need. The hands take
            // the plain motion instead, because their grips are already in weapon coordinates.
            return new(script.Weapon[time], Moved(Load, magazine), Moved(Bolt, bolt), Hand(script.Left, left), Hand(script.Right, right));

            static (Vector3, Quaternion) Moved(Model.Part? part, (Vector3 Place, Quaternion Turn) by) =>
                (by.Place + by.Turn * (part?.Position ?? default), by.Turn);

            HandPose Hand((float At, Stay Where)[] stays, Dictionary<Stay, HandPose> grips)
            {
                // Stays must be in order of time, the first at or before 0. The last one reached
                // is picked, so the next lies strictly later and the division below is never by
                // zero; after the final stay both ends are the same and the hand rests. Between
                // two different stays the hand is moving the whole time, so a rest in between
                // takes two entries in a row with the same Where.
                var last = Array.FindLastIndex(stays, stay => stay.At <= time);
                var (from, to) = (stays[last], stays[Math.Min(last + 1, stays.Length - 1)]);
                if (from.Where == to.Where) return On(from.Where);
                var way = Smooth.SofterStep((time - from.At) / (to.At - from.At));
                var between = HandPose.Between(On(from.Where), On(to.Where), way);
                // around the weapon, not through it
                var aside = new Vector3(grips == left ? -0.045f : 0.05f, -0.03f, 0) * MathF.Sin(way * MathF.PI);
                // The sine is 0 at both ends and 1 halfway, so the hand leaves and arrives exactly
                // on its grips.
                return between with { Wrist = between.Wrist + aside };

                HandPose On(Stay where) => where switch
                {
                    // Grips on a moving piece are carried along by its motion. With a pump that
                    // includes the support hand, so the script's bolt moves both.
                    Stay.Magazine => grips[where].On(magazine.Place, magazine.Turn),
                    Stay.Bolt => grips[where].On(bolt.Place, bolt.Turn),
                    Stay.Support when Handling.Pump => grips[where].On(bolt.Place, bolt.Turn),
                    _ => grips[where],
                };
            }
        }
    }
}
