using static Lorvex.LXBrain;

namespace Lorvex;

/// <summary>What bots are about, for the log.</summary>
public sealed partial class Wits
{
    /// <summary>What has happened in this battle so far.</summary>
    internal sealed class Happened
    {
        public int Trench, Path, Ditch, Rescue, Drag, Treat, Saved, Surrender, Recover, Stuck, Moved;
        public double NextReport;
    }

    internal static Happened Count => Scenes.Own<Happened>();

    LXOrders last;

    static void Report()
    {
        if (!Milsim) return;
        var count = Count;
        if (Time.Now < count.NextReport) return;
        if (count.NextReport > 0)
            Log.Info($"[LX] milsim : bonds dans les tranchées {count.Trench}, bonds le long du chemin {count.Path}, "
                + $"sauts dans une tranchée {count.Ditch}, "
                + $"secours {count.Rescue}, blessés traînés {count.Drag}, soins {count.Treat}, "
                + $"relevés {count.Saved}, redditions {count.Surrender}, armes reprises {count.Recover}");
        count.NextReport = Time.Now + 60;
    }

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
