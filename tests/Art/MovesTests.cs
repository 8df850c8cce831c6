using Lorvex.Art;

namespace Lorvex.Tests.Art;

/// <summary>What the game reads out of the moves: speed, planted feet, closed loops.</summary>
public sealed class MovesTests : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("moves").FullName;

    public void Dispose() => Directory.Delete(folder, true);

    Clip Read(string name) => ModelFile.Read(Path.Combine(folder, $"Lorvex/Move/{name}.glb")).Clips[0];

    static Skeleton.Pose At(Clip clip, float share)
    {
        var pose = new Skeleton.Pose();
        var at = clip.At(clip.Length * share);
        // the very end, not the beginning again
        if (share == 1) at = new Clip.Moment(clip.Tracks[0].Rotations.Length - 1, clip.Tracks[0].Rotations.Length - 1, 0);
        foreach (var track in clip.Tracks)
        {
            var bone = track.Bone[(track.Bone.IndexOf(':') + 1)..];
            if (track.Rotations.Length > 0) pose[bone] = track.Rotation(at);
            if (track.Positions.Length > 0) pose.Hips = track.Position(at);
        }
        return pose.Settle();
    }

    [Fact]
    public void EmotesComeWithAFigureThatTheyMove()
    {
        Assert.True(Workshop.Update(folder, [.. Workshop.Recipes.Where(recipe => recipe.Path.StartsWith("Lorvex/Anims/"))]));
        foreach (var name in (ReadOnlySpan<string>)["idle_straight", "carrying", "smoking"])
        {
            var figure = ModelFile.Read(Path.Combine(folder, $"Lorvex/Anims/{name}.glb"));
            Assert.All(figure.Clips[0].Tracks, track => Assert.Contains(figure.Parts, part => part.Name == track.Bone));
            Assert.InRange(figure.Clips[0].Length, 4, 8);
        }
    }

    [Fact]
    public void FeetStayWhereTheyArePlanted()
    {
        Assert.True(Workshop.Update(folder, [.. Workshop.Recipes.Where(recipe => recipe.Path.StartsWith("Lorvex/Move/"))]));
        foreach (var (gait, speed) in (ReadOnlySpan<(string, float)>)[("walk", 1.45f), ("run", 3.4f), ("sprint", 5.6f),
            ("walk_crouching", 1.05f)])
            for (var i = 0; i < 8; i++)
            {
                var name = $"{gait}_{LXMoveLib.Dirs[i]}";
                var clip = Read($"{gait}_{LXMoveLib.Dirs[i]}");
                var (first, last) = (At(clip, 0), At(clip, 1));
                var gone = last.Hips - first.Hips;
                Assert.True(MathF.Abs(gone.Length() / clip.Length - speed) < 0.01f * speed
                    && Angles.Difference(gone.Heading, i * 45) < 1, $"{name} goes {gone / clip.Length}");
                Assert.True(Vector3.Distance(first.At("LeftFoot") + gone, last.At("LeftFoot")) < 0.001f, $"{name} doesn't close");

                foreach (var side in (ReadOnlySpan<string>)["Left", "Right"])
                {
                    var highest = 0f;
                    var lowest = 1f;
                    var slip = 0f;
                    Vector3? before = null;
                    for (var step = 0; step <= 60; step++)
                    {
                        var pose = At(clip, step / 60f);
                        var ankle = pose.At(side + "Foot");
                        (highest, lowest) = (MathF.Max(highest, ankle.Y), MathF.Min(lowest, ankle.Y));
                        // flat on the ground
                        var planted = ankle.Y < 0.103f && pose.Turn(side + "Foot").Up.Y > 0.998f;
                        if (planted && before is { } was) slip = MathF.Max(slip, (ankle - was).Flat.Length());
                        before = planted ? ankle : null;
                    }
                    Assert.True(highest > 0.17f && lowest is > 0.09f and < 0.115f, $"{name}: {side} ankle {lowest:0.000}..{highest:0.000}");
                    Assert.True(slip < 0.006f, $"{name}: {side} foot slips {slip * 1000:0.0} mm");
                }
            }
    }
}
