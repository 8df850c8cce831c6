namespace Lorvex;

/// <summary>Whom did a ray hit?</summary>
public static class LXShotQuery
{
    /// <summary>The soldier's part that a collider belongs to; none for everything else.</summary>
    public static LXBone? ZoneOf(Collider? collider) =>
        // the neck hangs on the chest
        !collider || collider.Node.Layer != LXLayers.Soldiers ? null : collider.Owner as LXBone ?? collider.Node.GetAbove<LXBone>();
}

/// <summary>What isn't a soldier and yet feels a bullet: a vehicle, a target.</summary>
public interface IStrikable
{
    void Struck(in Hit hit, Vector3 direction, float energy, LXSoldierBody? shooter);
}

/// <summary>What isn't a soldier and yet feels an explosion.</summary>
public interface IBlastable
{
    /// <param name="onArmour">How much of it a vehicle feels: splinters for men hardly scratch one.</param>
    void Blast(Vector3 centre, float power, float onArmour, LXBrain? by);
}
