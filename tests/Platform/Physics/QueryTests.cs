/*
 * Checks what rays, sweeps and overlap questions to Physics find among colliders. Make puts a
 * collider of default size on a node of its own, and House gives a mesh with several walls, so
 * expected distances follow from simple sums. Some tests compare with such numbers, others with
 * plain arithmetic over random scenes or with the same question asked in another way. Most ask
 * without running a frame, so a collider that was just made, moved, disabled or destroyed has to
 * count at once. Random scenes use fixed seeds and can be repeated.
 */
namespace Lorvex.Tests;

public class QueryTests : InWorld
{
    /// <summary>
    /// Shapes keep their default size, and the distances in the tests rely on it: from the centre
    /// of a box or sphere it is half a metre to the surface.
    /// </summary>
    static T Make<T>(Vector3 at, string name = "thing") where T : Collider, new()
    {
        var node = new Node(name) { Position = at };
        return node.Add<T>();
    }

    /// <summary>A hollow room, 10 x 3 x 10, walls 0.2 thick, as one mesh.</summary>
    static Mesh House()
    {
        var corners = new List<Vector3>();
        void Wall(Vector3 centre, Vector3 size)
        {
            var box = new Node("wall") { Position = centre }.Add(new BoxCollider { Size = size });
            _ = box.Bounds;
            box.AddTriangles(box.Bounds, corners);
            // The collider only lent its triangles. Left in the world, it would be met by the rays
            // of the test that asked for the house.
            box.Node.DestroyNow();
        }
        Wall(new Vector3(5, 1.5f, 0), new Vector3(0.2f, 3, 10));
        Wall(new Vector3(-5, 1.5f, 0), new Vector3(0.2f, 3, 10));
        Wall(new Vector3(0, 1.5f, 5), new Vector3(10, 3, 0.2f));
        Wall(new Vector3(0, 1.5f, -5), new Vector3(10, 3, 0.2f));
        // The corners are written out triangle by triangle, so the indices just count up. The four
        // walls form one part without floor or roof; along X their inner faces are at 4.9 and
        // their outer ones at 5.1.
        var mesh = new Mesh { Positions = [.. corners], Parts = [[.. Enumerable.Range(0, corners.Count)]] };
        mesh.Changed();
        return mesh;
    }

    [Fact]
    public void ARayMeetsEveryKindOfShapeWhereItIs()
    {
        var box = Make<BoxCollider>(new Vector3(0, 0, 10));
        var sphere = Make<SphereCollider>(new Vector3(10, 0, 0));
        var capsule = Make<CapsuleCollider>(new Vector3(0, 0, -10));
        capsule.Axis = Axis.X;
        var cylinder = Make<CylinderCollider>(new Vector3(-10, 0, 0));
        var mesh = Make<MeshCollider>(new Vector3(0, 10, 0));
        mesh.Mesh = House();
        var convex = Make<ConvexCollider>(new Vector3(0, -10, 0));
        convex.Mesh = mesh.Mesh;

        // The mesh is missing from the table because the way up leads through its open middle. The
        // convex shape made of the same house is closed on top, at -10 + 3 = -7.
        foreach (var (collider, direction, distance) in new (Collider, Vector3, float)[]
        {
            (box, Vector3.UnitZ, 9.5f),
            (sphere, Vector3.UnitX, 9.5f),
            (capsule, -Vector3.UnitZ, 9.5f),
            (cylinder, -Vector3.UnitX, 9.5f),
            (convex, -Vector3.UnitY, 7),
        })
        {
            Assert.True(Physics.Ray(Vector3.Zero, direction, 100, out var hit), collider.GetType().Name);
            Assert.Same(collider, hit.Collider);
            Assert.Equal(distance, hit.Distance, 0.01f);
            Assert.True(Vector3.Dot(hit.Normal, direction) < -0.99f, $"{collider.GetType().Name} {hit.Normal}");
            // A ray that ends 0.1 m short meets nothing, and neither does one with mask 2, the bit
            // of layer 1, where none of these shapes is.
            Assert.False(Physics.Ray(Vector3.Zero, direction, distance - 0.1f, out _));
            Assert.False(Physics.Ray(Vector3.Zero, direction, 100, out _, layers: 2));
        }
        // from inside the room the walls are there, and between them there is nothing
        Assert.True(mesh.Ray(new Vector3(0, 11, 0), Vector3.UnitX, 100, out var wall));
        Assert.Equal(4.9f, wall.Distance, 0.001f);
        Assert.False(Physics.Ray(Vector3.Zero, Vector3.UnitY, 100, out _));
    }

    /// <summary>What falls keeps the last trace of a speed aside, too small to divide by.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(-5.4e-42f)]
    [InlineData(1e-30f)]
    public void ARayAlongASideMeetsTheFaceBeforeIt(float aside)
    {
        Make<BoxCollider>(Vector3.Zero);
        // One divided by -5.4e-42 is too large for a float and becomes infinite; divided by 1e-30
        // it is still finite. Either way the ray must act as if it fell straight down, from 3 to
        // the top at 0.5, and the result is compared exactly.
        Assert.True(Physics.Ray(new Vector3(0.2f, 3, 0.3f), new Vector3(aside, -1, aside), 100, out var hit));
        Assert.Equal((2.5f, Vector3.UnitY), (hit.Distance, hit.Normal));
        // X = 0.6 is 0.1 m outside the box's side, so a ray along that side must not be drawn in.
        Assert.False(Physics.Ray(new Vector3(0.6f, 3, 0.3f), new Vector3(aside, -1, aside), 100, out _));
    }

    [Fact]
    public void WhoLooksAroundMeetsWhatOthersMeet()
    {
        var random = new Random(5);
        float Within(float reach) => (random.NextSingle() * 2 - 1) * reach;
        Vector3 Somewhere(float reach) => new(Within(reach), Within(reach), Within(reach));
        // ToList fixes the boxes. Without it, each walk over the sequence would make 200 new ones
        // elsewhere.
        var boxes = Enumerable.Range(0, 200).Select(_ => Make<BoxCollider>(Somewhere(5))).ToList();
        foreach (var layered in boxes.Take(60)) layered.Node.Layer = 3;
        var met = 0;
        // Each round asks its ten ways four times: plainly, inside LookAround, inside again after
        // some boxes have changed, and outside once more. The first two answers must be equal, and
        // so must the last two.
        for (var round = 0; round < 40; round++)
        {
            // some ways lead out of it, and some ask for more than it knows
            var ways = Enumerable.Range(0, 10).Select(_ => (From: Somewhere(3), Way: Somewhere(1), Length: random.NextSingle() * 4,
                Layers: random.Next(4) == 0 ? Physics.AllLayers : ~(1u << 3))).ToList();
            // Sends a ray or a ball of 0.2 m along the same way. The hit is returned after a miss
            // as well, so misses are compared too.
            Hit Meet((Vector3 From, Vector3 Way, float Length, uint Layers) way, bool ball)
            {
                _ = ball ? Physics.Sphere(way.From, 0.2f, way.Way, way.Length, out var touched, way.Layers)
                    : Physics.Ray(way.From, way.Way, way.Length, out touched, way.Layers);
                return touched;
            }
            var expected = ways.ConvertAll(way => (Meet(way, false), Meet(way, true)));
            met += expected.Count(static hits => hits.Item1.Collider);
            // Layer 3, on which the first sixty boxes start, is left out here, yet about a quarter
            // of the ways ask for all layers. Their answers must be complete all the same.
            using (Physics.LookAround(Bounds.Around(Vector3.Zero, new Vector3(8)), ~(1u << 3)))
            {
                Assert.Equal(expected, ways.ConvertAll(way => (Meet(way, false), Meet(way, true))));
                // what comes, goes or moves meanwhile is seen as well
                boxes[0].Node.DestroyNow();
                // The new box stands 2 m along the first way, where it can change that way's
                // answer.
                boxes[0] = Make<BoxCollider>(ways[0].From + ways[0].Way.Normalised * 2);
                boxes[90].Node.Position = Somewhere(4);
                expected = ways.ConvertAll(way => (Meet(way, false), Meet(way, true)));
            }
            Assert.Equal(ways.ConvertAll(way => (Meet(way, false), Meet(way, true))), expected);
        }
        // Forty rounds of ten rays make 400. If nearly none or nearly all of them met something,
        // the comparisons would prove little.
        Assert.InRange(met, 40, 360);
    }

    [Fact]
    public void TheSecondWallOfAOneMeshHouseStopsARay()
    {
        var house = Make<MeshCollider>(Vector3.Zero);
        house.Mesh = House();

        // a bullet that has come through the first wall
        Assert.True(Physics.Ray(new Vector3(-4.8f, 1, 0), Vector3.UnitX, 100, out var hit));
        // The start at -4.8 is already past the first wall's inner face at -4.9, so the next face
        // is the inner one of the far wall.
        Assert.Equal(4.9f, hit.Point.X, 0.001f);

        var all = new Hit[8];
        // One collider can give several hits. Seen from -20, the faces turned to the ray are at
        // -5.1 and 4.9; with back faces, those at -4.9 and 5.1 come on top and make four.
        Assert.Equal(2, Physics.RayAll(new Vector3(-20, 1, 0), Vector3.UnitX, 100, all));
        Assert.Equal([-5.1f, 4.9f], all[..2].Select(each => MathF.Round(each.Point.X, 3)));
        Assert.Equal(4, Physics.RayAll(new Vector3(-20, 1, 0), Vector3.UnitX, 100, all, also: Also.BackFaces));
    }

    [Fact]
    public void WhatContainsTheStartIsNotSeenUnlessAsked()
    {
        var (near, far) = (Make<SphereCollider>(Vector3.Zero), Make<BoxCollider>(new Vector3(0, 0, 5)));
        Assert.True(Physics.Ray(Vector3.Zero, Vector3.UnitZ, 100, out var hit));
        Assert.Same(far, hit.Collider);
        Assert.True(Physics.Ray(Vector3.Zero, Vector3.UnitZ, 100, out hit, also: Also.Inside));
        Assert.Same(near, hit.Collider);
        Assert.Equal(0, hit.Distance);

        // a sweep for the nearest skips what it starts in; a sweep for everything tells of it
        Assert.True(Physics.Sphere(Vector3.Zero, 0.3f, Vector3.UnitZ, 100, out hit));
        Assert.Same(far, hit.Collider);
        // The box's face is at 4.5 and the ball's radius is 0.3, so its centre travels 4.2 m.
        Assert.Equal(4.2f, hit.Distance, 0.001f);
        var all = new Hit[4];
        Assert.Equal(2, Physics.SphereAll(Vector3.Zero, 0.3f, Vector3.UnitZ, 100, all));
        Assert.Equal((near, 0f, Vector3.Zero), (all[0].Collider, all[0].Distance, all[0].Point));
    }

    /// <summary>Shapes thrown at shapes: free just before the hit, inside just after it, and the way out leads out.</summary>
    [Fact]
    public void ASweepStopsWhereItTouches()
    {
        var random = new Random(9);
        // Each component lies between -size and size, so Chance(180) gives angles for any
        // rotation.
        Vector3 Chance(float size) =>
            new Vector3(random.NextSingle() - 0.5f, random.NextSingle() - 0.5f, random.NextSingle() - 0.5f) * (size * 2);
        var mesh = Make<MeshCollider>(Vector3.Zero);
        var convex = Make<ConvexCollider>(Vector3.Zero);
        mesh.Mesh = convex.Mesh = House();
        mesh.Node.LocalScale = convex.Node.LocalScale = new Vector3(0.3f);
        var probe = Make<CapsuleCollider>(new Vector3(0, 100, 0), "probe");
        probe.Radius = 0.3f;
        probe.Height = 1.6f;
        // The probe only lends its shape to WayOut. Enabled, it could be found by the sweeps and
        // by Touching.
        probe.Enabled = false;
        var met = 0;
        Collider[] targets = [Make<BoxCollider>(Vector3.Zero), Make<SphereCollider>(Vector3.Zero), Make<CapsuleCollider>(Vector3.Zero),
            Make<CylinderCollider>(Vector3.Zero), mesh, convex];
        foreach (var target in targets)
        {
            // Only one target is enabled at a time, because Touching asks the whole world and
            // would otherwise answer for a neighbour.
            foreach (var other in targets) other.Enabled = other == target;
            for (var i = 0; i < 200; i++)
            {
                (target.Node.Position, target.Node.Rotation) = (Chance(20), Rotations.Euler(Chance(180)));
                var from = target.Node.Position + Chance(1).Normalised * 6;
                // The throw starts 6 m from the centre and aims up to 0.7 m beside it on each
                // axis, so that some only graze and some miss.
                var way = (target.Node.Position + Chance(0.7f) - from).Normalised;
                // every other one is a ball
                var half = new Vector3(0, i % 2 * 0.5f, 0);
                // The probe has to match what is thrown. With half = 0 and a radius of 0.3 the
                // height is 0.6; with half = 0.5 it is 2 * (0.5 + 0.3) = 1.6.
                probe.Height = 0.6f + i % 2;
                bool Touching(Vector3 at) => Physics.AnyInCapsule(at - half, at + half, 0.3f);
                Hit hit;
                if (!(i % 2 == 0 ? Physics.Sphere(from, 0.3f, way, 20, out hit)
                    : Physics.Capsule(from - half, from + half, 0.3f, way, 20, out hit))) continue;
                met++;
                Assert.True(Vector3.Dot(hit.Normal, way) < 0);
                bool Touches(float distance) => Touching(from + way * distance);
                Assert.False(Touches(hit.Distance - 0.005f), $"{target.GetType().Name} {i}: touches before {hit.Distance}");
                // a graze may be over again at once
                if (Vector3.Dot(hit.Normal, way) > -0.3f) continue;
                Assert.True(Touches(hit.Distance + 0.01f), $"{target.GetType().Name} {i}: free after {hit.Distance}");
                if (target == mesh) continue;
                // Goes 10 cm further than the touch, so that there is an overlap to get out of.
                // The 5 mm added to the depth keep rounding from leaving the shapes in contact.
                var place = from + way * (hit.Distance + 0.1f);
                Assert.True(Physics.WayOut(probe, place, Quaternion.Identity, target, out var direction, out var depth));
                place += direction * (depth + 0.005f);
                Assert.False(Touching(place), $"{target.GetType().Name} {i}: still inside");
            }
        }
        // Six targets with 200 throws each make 1200. Misses are skipped, so without this count
        // the test could pass with hardly anything checked.
        Assert.True(met > 900, $"only {met} met");
    }

    [Fact]
    public void WhatHasNoPlaceHidesNothingElse()
    {
        // Makes two rows of twenty boxes, 3 m apart: the lower without bodies and with tops at
        // 0.5, the upper on kinematic bodies with tops at 5.5. The pattern on the new box matches
        // for both rows and just gives it a name.
        foreach (var y in (float[])[0, 5])
            for (var i = 0; i < 20; i++)
                if (Make<BoxCollider>(new Vector3(i * 3, y, 0)) is var box && y > 0)
                    box.Node.Add<Body>().Kinematic = true;
        Make<BoxCollider>(new Vector3(float.NaN, 0, 0)).Node.Add<Body>();
        Make<BoxCollider>(new Vector3(float.NaN));
        Make<BoxCollider>(Vector3.Zero).Size = new Vector3(float.NaN, 1, 1);
        var broken = Make<MeshCollider>(Vector3.Zero);
        // The mesh has three positions, so index 3 points past their end.
        broken.Mesh = new Mesh { Positions = [Vector3.Zero, Vector3.UnitX, Vector3.UnitZ], Parts = [[0, 1, 3]] };
        // pressed flat: nothing is left of its walls
        var flat = Make<MeshCollider>(new Vector3(0, 20, 0));
        flat.Mesh = House();
        flat.Node.LocalScale = new Vector3(1, 0, 1);
        // The rays are repeated with a frame between rounds, because simulating bodies without a
        // place could upset the search later. From 9 a ray meets the upper row; from 3 it starts
        // below that row and meets the lower.
        for (var round = 0; round < 20; round++)
        {
            for (var i = 0; i < 20; i++)
                foreach (var (from, top) in ((float, float)[])[(9, 5.5f), (3, 0.5f)])
                    Assert.True(Physics.Ray(new Vector3(i * 3, from, 0), -Vector3.UnitY, 9, out var hit)
                        && hit.Point.Y == top, $"{i} at {top} in frame {round}");
            Frames();
        }
    }

    [Fact]
    public void WhoDecidesWhatFitsMayLookAroundHimself()
    {
        Make<MeshCollider>(Vector3.Zero).Mesh = House();
        bool Ask(Predicate<Hit> fits, out Hit hit) => Physics.Ray(new Vector3(-20, 1, 0), Vector3.UnitX, 100, out hit, fits: fits);
        // The inner ray runs while the outer one is still searching, and it refuses everything, so
        // it finds nothing. The outer one then refuses the wall at -5.1 and must still get to the
        // one at 4.9.
        Assert.True(Ask(wall => !Ask(_ => false, out _) && wall.Point.X > 0, out var second));
        Assert.Equal(4.9f, second.Point.X, 0.001f);
    }

    [Fact]
    public void WhateverMovedIsFoundWhereItIsNow()
    {
        var body = new Node("parent").Add(new Body { Kinematic = true });
        var child = new Node("child", body.Node) { LocalPosition = new Vector3(0, 2, 0) };
        var box = child.Add<BoxCollider>();
        var alone = Make<BoxCollider>(new Vector3(50, 0, 0));

        // No frame runs in between, so each ray must see the moves at once. Only the parent of the
        // first box is moved; the box's top stays at 2 + 0.5, which is 7.5 below the ray's start.
        for (var i = 0; i < 20; i++)
        {
            body.Node.Position = new Vector3(i * 3, 0, 0);
            Assert.True(Physics.Ray(new Vector3(i * 3, 10, 0), -Vector3.UnitY, 20, out var hit));
            Assert.Same(box, hit.Collider);
            Assert.Equal(7.5f, hit.Distance, 0.001f);
            alone.Node.Position = new Vector3(50, i, i);
            Assert.True(Physics.Ray(new Vector3(50, i + 5, i), -Vector3.UnitY, 20, out hit));
            Assert.Equal(4.5f, hit.Distance, 0.001f);
        }
        // The top rises to 2 + 1.5 = 3.5. Doubling the parent's scale later doubles the child's
        // offset as well, so the top comes to 4 + 3 = 7 and the distance to 3.
        box.Size = new Vector3(1, 3, 1);
        Assert.True(Physics.Ray(new Vector3(57, 10, 0), -Vector3.UnitY, 20, out var larger));
        Assert.Equal(6.5f, larger.Distance, 0.001f);
        body.Node.LocalScale = new Vector3(2);
        Assert.True(Physics.Ray(new Vector3(57, 10, 0), -Vector3.UnitY, 20, out var scaled));
        Assert.Equal(3, scaled.Distance, 0.001f);
        box.Enabled = false;
        Assert.False(Physics.Ray(new Vector3(57, 10, 0), -Vector3.UnitY, 20, out _));
        box.Enabled = true;
        // It was enabled again first, so the miss that follows can only come from the destruction,
        // which has to count before a frame has run.
        box.Node.Destroy();
        Assert.False(Physics.Ray(new Vector3(57, 10, 0), -Vector3.UnitY, 20, out _));
    }

    /// <summary>Against plain arithmetic, in a crowd: the tree must not lose anybody while things come, go and move.</summary>
    [Fact]
    public void ACrowdThatChangesAllTheTimeIsNeverMissed()
    {
        var random = new Random(5);
        Vector3 Somewhere() => new(random.NextSingle() * 100, random.NextSingle() * 10, random.NextSingle() * 100);
        var balls = new List<SphereCollider>();
        for (var round = 0; round < 400; round++)
        {
            // a whole battlefield comes at once
            if (round == 200) balls.AddRange(Enumerable.Range(0, 500).Select(_ => Make<SphereCollider>(Somewhere())));
            // Two rounds of three add a ball and the third removes one, unless fewer than ten are
            // left. Even rounds add it with a kinematic body, so both kinds are mixed in the
            // crowd.
            if (round % 3 != 2 || balls.Count < 10)
            {
                var ball = Make<SphereCollider>(Somewhere());
                if (round % 2 == 0) ball.Node.Add<Body>().Kinematic = true;
                balls.Add(ball);
            }
            else
            {
                balls[round % balls.Count].Node.DestroyNow();
                balls.RemoveAt(round % balls.Count);
            }
            balls[random.Next(balls.Count)].Node.Position = Somewhere();

            var from = Somewhere();
            var direction = (Somewhere() - Somewhere()).Normalised;
            var expected = float.MaxValue;
            foreach (var ball in balls)
            {
                var to = ball.Node.Position - from;
                var along = Vector3.Dot(to, direction);
                var beside = (to - direction * along).Length();
                // A ball counts if the start is outside it, it lies ahead and the line passes
                // closer than its radius of 0.5. One that is 10 m along and 0.3 m beside is
                // entered at 10 - sqrt(0.25 - 0.09) = 9.6.
                if (to.Length() > 0.5f && along > 0 && beside < 0.5f)
                    expected = MathF.Min(expected, along - MathF.Sqrt(0.25f - beside * beside));
            }
            // The space is 100 x 10 x 100, about 142 m from corner to corner, so 1000 m is enough
            // to reach any ball.
            var met = Physics.Ray(from, direction, 1000, out var hit);
            Assert.Equal(expected < float.MaxValue, met);
            if (met) Assert.Equal(expected, hit.Distance, 0.001f);
        }
    }

    [Fact]
    public void WhoAsksAboutAMomentHearsWhatStoodThereThen()
    {
        var wall = Make<BoxCollider>(new Vector3(0, 0, 10));
        var then = new Physics.Moment(room: 0);
        // Notes the world while only the wall stands. The later changes must not show inside Ask:
        // the disabled wall is met and the nearer box isn't. Once that scope is disposed, the
        // present counts again.
        then.Note();
        wall.Enabled = false;
        var nearer = Make<BoxCollider>(new Vector3(0, 0, 5));
        using (then.Ask())
        {
            Assert.True(Physics.Ray(Vector3.Zero, Vector3.UnitZ, 100, out var old));
            Assert.Same(wall, old.Collider);
        }
        Assert.True(Physics.Ray(Vector3.Zero, Vector3.UnitZ, 100, out var now));
        Assert.Same(nearer, now.Collider);
    }
}
