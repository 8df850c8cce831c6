using static Lorvex.LXBrain;

namespace Lorvex;

/// <summary>What bots are about, for the log.</summary>
public sealed partial class Wits
{
    /// <summary>What has happened so far.</summary>
    internal static class Count
    {
        public static int Trench, Path, Ditch, Rescue, Drag, Treat, Saved, Surrender, Recover, Stuck, Moved;
    }

    static double nextReport;

    LXOrders last;

    static void Report()
    {
        if (!Milsim || Time.Now < nextReport) return;
        if (nextReport > 0)
            Log.Info($"[LX] milsim : bonds dans les tranchées {Count.Trench}, bonds le long du chemin {Count.Path}, "
                + $"sauts dans une tranchée {Count.Ditch}, "
                + $"secours {Count.Rescue}, blessés traînés {Count.Drag}, soins {Count.Treat}, "
                + $"relevés {Count.Saved}, redditions {Count.Surrender}, armes reprises {Count.Recover}");
        nextReport = Time.Now + 60;
    }

    internal static void ForgetBattle() => nextReport = 0;

    /// <summary>Everything of a bot in one line.</summary>
    public string Diag
    {
        get
        {
            var velocity = Body && Body.Skeleton ? $"{Body.Skeleton.PelvisVelocity.Flat.Length():0.00}" : "?";
            return $"{Self.Name} mode={Current} duty={Self.Duty} attack={Self.Attack} obj={To(Self.Objective, Self.HasObjective)}"
                + $" home={To(Self.HomeBase, Self.HasHome)}"
                + $" move={last.Move} to={(last.MoveTo - Here).Flat.Length():0.#}m speed={last.Speed:0.0}"
                + $" corners={Route.Corners} phase={Body.Phase}"
                + $" vel={velocity} pause={Math.Max(pauseUntil - Time.Now, 0):0.0} bound={Bounding}";

            string To(Vector3 point, bool there) => there ? $"{MathF.Round((point - Here).Flat.Length())}m" : "-";
        }
    }
}
