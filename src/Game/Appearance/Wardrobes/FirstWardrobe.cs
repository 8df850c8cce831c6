namespace Lorvex;

/// <summary>The first soldiers that the game had: one figure, and a picture of its clothes for each squad.</summary>
sealed class FirstWardrobe : LXWardrobe
{
    /// <summary>Who has put away all the others is left with this one.</summary>
    protected override string Preference => "";

    public override string People => "Lorvex/Soldier/Swat";

    protected override string Called => "ancien soldat";

    public override Attire AttireFor(in Uniform uniform) => new FirstAttire(uniform);

    protected override Attire Sample(int side, bool goggles) => new FirstAttire(side, goggles);

    public override Covers CoversOf(string piece) => ModuleOf(piece) switch
    {
        "Swat_nvg" => Covers.Goggles,
        "Swat_helmet" => Covers.Helmet,
        "Swat_head" => Covers.Head,
        "Swat_legs" => Covers.Legs,
        "Backpack" => Covers.Back,
        _ => Covers.Trunk,
    };
}
