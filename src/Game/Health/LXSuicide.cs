namespace Lorvex;

/// <summary>
/// A player who wants to appear anew doesn't simply vanish: his soldier kneels, brings the rifle up and ends it himself.
/// Runs where soldiers are simulated.
/// </summary>
public sealed class LXSuicide : Component
{
    // Seconds: the rifle begins to rise, arrives, and fires.
    const float Rises = 0.45f;
    const float Raise = 0.8f;
    const float Fires = 1.95f;

    /// <summary>All of it, in seconds.</summary>
    public const float Total = 2;

    readonly double began = Time.Now;

    sealed class Memory
    {
        /// <summary>A client has asked his host for it, and waits until then.</summary>
        public double LocalUntil = -1;
    }

    static Memory Now => Scenes.Own<Memory>();

    public static bool LocalBusy => Time.Now < Now.LocalUntil;

    /// <summary>The host has been asked for it.</summary>
    public static void Await(float seconds) => Now.LocalUntil = Time.Now + seconds;

    public static bool Busy(LXBrain? soldier) => soldier && soldier.Get<LXSuicide>();

    /// <summary>Who has no rifle in his hands, or doesn't stand, or sits in a vehicle, dies at once.</summary>
    public static void Begin(LXBrain? soldier)
    {
        if (soldier is not { Alive: true } || !soldier || Busy(soldier)) return;
        if (soldier.Body is not { Phase: LXBodyPhase.Walking, Rifle: { Def.Launcher: false } rifle } || !rifle
            || LXCar.CarOf(soldier))
        {
            LXNet.Kill(soldier);
            return;
        }
        LXEmote.Apply(soldier, LXEmote.Kind.None);
        rifle.Unstow();
        soldier.ForceKneel = true;
        soldier.Node.Add<LXSuicide>();
    }

    protected override void Frame()
    {
        var soldier = Get<LXBrain>()!;
        if (soldier.Alive && !Act(soldier, (float)(Time.Now - began))) return;
        soldier.ForceKneel = false;
        Destroy();
    }

    /// <summary>True when it is over.</summary>
    static bool Act(LXBrain soldier, float elapsed)
    {
        var body = soldier.Body.Skeleton;
        var rifle = soldier.Body.Rifle;
        if (!rifle || !rifle!.Held)
        {
            LXNet.Kill(soldier);
            return true;
        }
        // from before the chest to below the chin, butt down
        var chest = body.Chest.Node.Position;
        var ahead = body.Chest.Node.Forward.Flat.Normalised;
        var right = Vector3.Cross(Vector3.UnitY, ahead);
        var share = Smooth.Step((elapsed - Rises) / Raise);
        var grip = chest + Vector3.Lerp(0.35f * ahead - 0.2f * Vector3.UnitY + 0.1f * right, 0.3f * ahead - 0.42f * Vector3.UnitY, share);
        var head = body.Head.Node.Position - 0.1f * Vector3.UnitY + 0.06f * ahead;
        rifle.Drive(grip, Rotations.Look(Vectors.Slerp(ahead, (head - grip).Normalised, share),
            Vectors.Slerp(Vector3.UnitY, -ahead, share)));
        if (elapsed < Fires) return false;

        LXCombat.Report(rifle.Muzzle, rifle.Def, soldier.Body);
        LXNet.TellShot(soldier.Body, rifle.Muzzle, rifle.Bore, rifle.Def);
        LXVfx.Blood(body.Head.Node.Position, -ahead, Vector3.UnitY);
        LXNet.Kill(soldier);
        return true;
    }
}
