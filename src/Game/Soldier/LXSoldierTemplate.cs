namespace Lorvex;

/// <summary>The one soldier that all others are copies of.</summary>
public static class LXSoldierTemplate
{
    static Node? template;

    static Node Build()
    {
        // takes a moment, so not in the middle of the battle
        LXMoveLib.Load();
        var soldier = new Node("Soldier", active: false).Keep();
        var skeleton = soldier.Add<LXSkeleton>();
        skeleton.Assemble();
        var body = soldier.Add<LXSoldierBody>();
        (body.Body, body.CarryRifle) = (skeleton, true);
        soldier.Add<LXBrain>().Body = body;
        return soldier;
    }

    /// <summary>A living soldier on his feet.</summary>
    public static LXBrain Spawn(Vector3 at, float heading = 0, string name = "Soldier")
    {
        if (!template) template = Build();
        var soldier = template.Copy(active: false);
        soldier.Name = name;
        soldier.SetPose(at, Rotations.Euler(0, heading, 0));
        soldier.Active = true;
        var brain = soldier.Get<LXBrain>()!;
        brain.Body.Initialize(brain.Body.Body, at);
        return brain;
    }
}
