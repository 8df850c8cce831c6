namespace Lorvex;

/// <summary>From a model to something that drives.</summary>
public sealed partial class LXCar
{
    void Build(Model model)
    {
        var look = model.Spawn(Node);
        look.Name = "LX model";
        Body = Node.Add<Body>();
        (Body.Mass, Body.Kinematic) = (Kind.Mass, Puppet);
        Drivetrain = new(this);
        Turret = LXTurret.Find(this);
        Seats = [.. Enumerable.Range(0, Math.Max(Kind.Seats, 1)).Select(static _ => new LXSeat())];
    }
}
