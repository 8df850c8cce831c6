namespace Lorvex;

/// <summary>While his own hands are shown, the lamp that he sees shines, and not the one on his soldier's weapon.</summary>
public static partial class LXVaskView
{
    sealed partial class Memory
    {
        /// <summary>The soldier's own, as long as it is dark.</summary>
        public Light? Dimmed;
    }

    static void LampSync(LXGun rifle)
    {
        var own = rifle.Node.Child(LXMods.LampName);
        var now = Now;
        var copy = now.Weapon!.Child(LXMods.LampName);
        var beam = own?.Child("Beam")?.Get<Light>();
        if (beam != now.Dimmed) BrightenOwn();
        if (!beam || copy?.Child("Beam")?.Get<Light>() is not { } shining) return;
        now.Dimmed = beam;
        beam!.Intensity = 0;
        shining.Intensity = LXMods.LampPower;
        shining.Node.Active = beam.Node.Active;
        copy.Child("Glass")!.Get<MeshRenderer>()!.Material = own!.Child("Glass")!.Get<MeshRenderer>()!.Material;
    }

    static void BrightenOwn()
    {
        var now = Now;
        if (now.Dimmed) now.Dimmed!.Intensity = LXMods.LampPower;
        now.Dimmed = null;
    }
}
