namespace Lorvex;

/// <summary>A leap without clips: the trunk is pulled along the same way, and muscles draw up the legs.</summary>
public sealed partial class Leaping
{
    internal void ByMuscles()
    {
        var done = move.Progress;
        var climbs = move.Kind == MoveKind.Climb;
        var arc = MathF.Sin(MathF.PI * done);
        var pelvis = man.Skeleton.Pelvis.Rigid;
        var chest = man.Skeleton.Chest.Rigid;
        var way = move.At(climbs ? done : Smooth.Step(done)) - pelvis.Position;
        var force = man.Skeleton.TotalMass * (140 * way - 18 * man.Skeleton.CenterVelocity - Physics.Gravity);
        pelvis.AddForce(0.65f * force);
        chest.AddForce(0.35f * force);
        man.Upright.Hold(man.Heading * Rotations.Euler(climbs ? 25 * (1 - MathF.Abs(2 * done - 1)) : 12, 0, 0), 1);

        for (var side = 0; side < 2; side++)
        {
            var sx = Pose.Side(side);
            // one knee leads over a fence
            var lead = move.Kind != MoveKind.Vault ? 1 : side == 0 ? 0.7f : 1.2f;
            man.Muscles.Drive(man.Skeleton.Thighs[side], Rotations.Euler(-15 - 75 * lead * arc, 0, 8 * sx), 0.05f, 1, new(950, 58, 270));
            man.Muscles.Drive(man.Skeleton.Shins[side], Rotations.Euler(20 + 95 * arc, 0, 0), 0.05f, 1, new(1100, 60, 280));
            man.Muscles.Drive(man.Skeleton.Feet[side], man.Skeleton.Feet[side].RestRelative, 0.05f, 1, new(400, 30, 120));

            if (!HoldsOn(side, out var hand) || !man.Muscles.SolveArm(side, hand, out var arm, out var elbow))
            {
                arm = Rotations.Euler(-40, 0, 35 * sx);
                elbow = -40;
            }
            man.Muscles.Drive(man.Skeleton.UpperArms[side], arm, 0.05f, 1, new(280, 24, 95));
            man.Muscles.Drive(man.Skeleton.Forearms[side], Rotations.Euler(elbow, 0, 0), 0.05f, 1, new(190, 18, 65));
            man.Muscles.Drive(man.Skeleton.Hands[side], Rotations.Euler(10, 0, 0), 0.05f, 1, new(70, 9, 30));
        }
        man.Muscles.Drive(man.Skeleton.Chest, Rotations.Euler(10 * arc, 0, 0), 0.06f, 1, new(850, 60, 260));
        man.Muscles.Drive(man.Skeleton.Head, Rotations.Euler(-12, 0, 0), 0.08f, 1, new(110, 15, 38));
        if (done < 1) return;
        End();
        man.Upright.ReplantFeet();
    }
}
