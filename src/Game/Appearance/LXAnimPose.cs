namespace Lorvex;

/// <summary>How soldiers stand, and what they do with their hands at leisure: moves that were made beforehand, by name.</summary>
public static class LXAnimPose
{
    const string Folder = "Lorvex/Anims/";

    /// <summary>Upright, at ease.</summary>
    public const string Standing = "idle_straight";

    // Something soft before the chest with both hands; a cigarette to the mouth and down again.
    public const string Carrying = "carrying";
    public const string Smoking = "smoking";

    public static Clip? Get(string name) => Resources.Get<Clip>(Folder + name);

    static readonly HashSet<string> arms = [.. from side in new[] { "Left", "Right" } from bone in new[] { "Arm", "ForeArm", "Hand" }
                                               select side + bone];

    /// <summary>Lays a moment of it onto the arms of a model, as its chest is turned.</summary>
    public static bool Apply(LXSkin skin, string name, double time)
    {
        if (Get(name) is not { } move) return false;
        skin.Rig.Pose(move, time, only: arms);
        return true;
    }
}
