namespace Lorvex;

/// <summary>
/// The host looks after both sides' vehicles: how many there are, and which nobody needs any more. Tents stand on every machine.
/// </summary>
public sealed class LXMotorPool : Component
{
    public const int MaxPerTeam = 4;
    public const int MaxTotal = 8;

    const double TidySeconds = 1;

    double nextTidy;

    /// <summary>That can be driven.</summary>
    public static int CountTeam(int side) => LXCar.Cars.Count(car => car && !car.Puppet && !car.Wrecked && car.Team == side);

    public static int CountAll() => CountTeam(0) + CountTeam(1);

    protected override void Step() => LXChute.Tidy();

    protected override void Frame()
    {
        if (!LXNet.InBattle || LXScene.Bunker || !LXTrenchField.Now.Active || Time.Unscaled < nextTidy) return;
        nextTidy = Time.Unscaled + TidySeconds;
        LXCarTent.Pitch();
        if (LXNet.IsHost && LXNet.Session.Kind != LXSessionKind.FilmSet) LXGerbera.Tidy();
    }
}
