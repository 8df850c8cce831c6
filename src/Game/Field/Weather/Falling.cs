namespace Lorvex;

/// <summary>Rain or snow. It falls in a box that goes with the player's eyes, and not where he has a roof above him.</summary>
/// <param name="above">Metres over the eyes where it begins.</param>
/// <param name="ahead">Metres that the box lies before them: nobody sees what falls behind.</param>
/// <param name="phoneBudgets">Drops or flakes at once on a phone, by its level.</param>
sealed class Falling(string name, float above, float ahead, int most, int[] phoneBudgets, int phoneLeast, Action<Particles> shape)
{
    const float RoofHeight = 25;
    const float RoofTestSeconds = 0.25f;
    const float Jump = 30;

    Particles? drops;
    double nextRoofTest;

    public bool UnderRoof { get; private set; }
    public Node? Node => drops ? drops.Node : null;

    /// <summary>False where it can't fall: nobody looks.</summary>
    public bool Fall(float perSecond, Color color)
    {
        if (Engine.Headless || Camera.Main is not { } eye)
        {
            Stop();
            return false;
        }
        if (!drops) drops = Make();
        if (Time.Unscaled >= nextRoofTest)
        {
            nextRoofTest = Time.Unscaled + RoofTestSeconds;
            UnderRoof = Physics.Ray(eye.Node.Position + new Vector3(0, 0.3f, 0), Vector3.UnitY, RoofHeight, out _);
        }
        if (UnderRoof) drops.Clear();
        var place = eye.Node.Position + new Vector3(0, above, 0) + eye.Node.Forward * ahead;
        // the player wakes somewhere else: it has been falling there as well
        if (Vector3.Distance(place, drops.Node.Position) > Jump) drops.Stop();
        drops.Node.Position = place;
        drops.Most = Budget();
        drops.Color = color;
        drops.Rate = UnderRoof ? 0 : perSecond;
        if (!drops.Playing)
        {
            drops.Clear();
            drops.Play();
        }
        return true;
    }

    /// <summary>What is in the air still reaches the ground.</summary>
    public void Stop()
    {
        if (drops) drops.Stop();
    }

    public int Budget() => Device.Mobile
        ? Math.Max((int)MathF.Round(phoneBudgets[LXPerfMode.Tier] * (LXPerfMode.Boost ? 0.6f : 1) * LXPerfMode.FxScale), phoneLeast)
        : most;

    Particles Make()
    {
        var look = (Material)new Material("Particle") { Name = name, Texture = LXWinter.Flake() }.Keep();
        // near ones would fill half the picture
        look.Set("_Soft", 0.8f);
        look.Set("_Glow", 2.2f);
        var made = new Particles
        {
            StartsItself = false, Shape = EmitShape.Box, Speed = 0, Warm = true, Sorted = false, Shadows = ShadowMode.Off, Material = look,
        };
        shape(made);
        return new Node(name).Keep().Add(made);
    }
}
