using static Lorvex.LXField;

namespace Lorvex;

/// <summary>Tens of thousands of copies of a few plants and things, and who stands where.</summary>
sealed partial class Planting
{
    /// <summary>On phones the quality service switches the shadows of these.</summary>
    internal readonly List<VisibleComponent> ShadowScatter = [];

    /// <summary>What the mode for weak machines shows only near the eye.</summary>
    internal readonly List<Scattered> NearScatter = [];

    internal static bool SplitTrees => PhoneScatter || Switches.Has("-lxpotato");

    /// <summary>What a shovel takes away.</summary>
    internal readonly List<Scattered> grasses = [];

    internal static bool PhoneScatter => Device.Mobile && !Headless && !Switches.Has("-exportmap");

    // ---- who stands where ----
}
