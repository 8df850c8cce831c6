namespace Lorvex;

/// <summary>Tonnes don't stop for a man.</summary>
public sealed partial class LXCar
{
    /// <summary>Metres from its hull to the middle of somebody it touches, and seconds in which it comes nearer.</summary>
    const float Touches = 0.45f, Soon = 0.1f;

    /// <summary>On the host: who stands before a moving vehicle is run over; whom it only passes isn't.</summary>
    void RunOver()
    {
        if (Speed < LXCombat.Throws) return;
        foreach (var soldier in LXBrain.All)
        {
            if (!soldier || soldier.Body is not { Frozen: false, Phase: LXBodyPhase.Walking or LXBodyPhase.Staggering } body || !body.Body
                || Vector3.DistanceSquared(soldier.Here, Node.Position) > BodyBox.Size.LengthSquared()) continue;
            var speed = Body.Velocity - body.Body.AnimVelocity;
            var (now, away) = (Away(soldier.Here), Away(soldier.Here - speed * Soon));
            if (now < Touches && (now - away) / Soon is var closing && (closing > LXCombat.Throws || now <= 0))
                LXCombat.RunOver(soldier, this, speed.Flat);
        }

        float Away(Vector3 at)
        {
            var place = Node.PointToLocal(at);
            return Vector3.Distance(place, Vector3.Clamp(place, BodyBox.Min, BodyBox.Max));
        }
    }
}
