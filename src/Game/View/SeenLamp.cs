namespace Lorvex;

/// <summary>While his own hands are shown, the lamp that he sees shines, and not the one on his soldier's weapon.</summary>
public sealed class SeenLamp(LXVaskView view)
{
    /// <summary>The soldier's own, as long as it is dark.</summary>
    Light? dimmed;

    internal void Shine(LXGun rifle)
    {
        var own = rifle.Node.Child(LXMods.LampName);
        var copy = view.Weapon.Node!.Child(LXMods.LampName);
        var beam = own?.Child("Beam")?.Get<Light>();
        if (beam != dimmed) BrightenOwn();
        if (!beam || copy?.Child("Beam")?.Get<Light>() is not { } shining) return;
        dimmed = beam;
        beam!.Intensity = 0;
        shining.Intensity = LXMods.LampPower;
        shining.Node.Active = beam.Node.Active;
        copy.Child("Glass")!.Get<MeshRenderer>()!.Material = own!.Child("Glass")!.Get<MeshRenderer>()!.Material;
    }

    internal void BrightenOwn()
    {
        if (dimmed) dimmed!.Intensity = LXMods.LampPower;
        dimmed = null;
    }
}
