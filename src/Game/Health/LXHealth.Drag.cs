namespace Lorvex;

/// <summary>Who lies there can be dragged out of the fire: he is pulled along beside whoever drags him.</summary>
public sealed partial class LXHealth
{
    // Metres from which he can be grabbed, and at which the grip is lost.
    const float DragReach = 3.2f;
    const float DragLost = 4.5f;

    // Where his chest is pulled to, as seen from the dragger's hip: beside him, and so much higher that only the legs trail on the ground.
    // Metres.
    const float DragBeside = 1.05f;
    const float DragLift = 0.25f;

    /// <summary>Metres a second.</summary>
    const float DragSpeed = 3.2f;

    /// <summary>Radians a second in which he turns onto his back.</summary>
    const float TurnOver = 5;

    sealed partial class Memory
    {
        public readonly Dictionary<LXBrain, LXBrain> Drags = [];
        public readonly List<LXBrain> Released = [];
    }

    public static bool Dragging(LXBrain? soldier) => soldier != null && Now.Drags.ContainsKey(soldier);

    /// <summary>What he drags somebody by: the strap between the other's shoulders. A guest knows only that he drags, not whom.</summary>
    public static bool Grip(LXBrain? soldier, out Vector3 strap)
    {
        const float AboveChest = 0.2f;
        strap = default;
        if (!soldier) return false;
        var now = Now;
        var dragged = now.Drags.GetValueOrDefault(soldier) ?? (soldier == Me && now.MyDragging ? NearAlly() : null);
        if (!dragged) return false;
        strap = dragged!.Body.Skeleton.Chest.Node.PointToWorld(new(0, AboveChest, 0));
        return true;
    }

    public static bool IsDragged(LXBrain? soldier) => soldier != null && Now.Drags.ContainsValue(soldier);

    /// <summary>Lets go of whom he drags, or takes hold of this one.</summary>
    public static void ToggleDrag(LXBrain? dragger, LXBrain? target)
    {
        if (dragger == null) return;
        var now = Now;
        if (!now.Drags.Remove(dragger))
        {
            if (!target || target == dragger || !IsDown(target) || target.Team != dragger.Team || LXCar.CarOf(target)) return;
            if (!Near(dragger, target, DragReach) || now.Drags.ContainsValue(target)) return;
            now.Drags[dragger] = target;
        }
        Push(dragger);
    }

    /// <summary>Whether he drags or is dragged. Who lets go is told: on his machine he would stay slow and unable to fight.</summary>
    static void StopDrag(LXBrain soldier)
    {
        var now = Now;
        foreach (var (dragger, dragged) in now.Drags)
            if (dragger == soldier || dragged == soldier)
            {
                now.Drags.Remove(dragger);
                Push(dragger);
                break;
            }
    }

    public static bool BotDrag(LXBrain? dragger, LXBrain? target)
    {
        if (LXNet.IsClient || !dragger || !target) return false;
        if (Now.Drags.TryGetValue(dragger, out var dragged)) return dragged == target;
        ToggleDrag(dragger, target);
        return Dragging(dragger);
    }

    public static void BotRelease(LXBrain dragger)
    {
        if (Now.Drags.Remove(dragger)) Push(dragger);
    }

    protected override void Step()
    {
        var now = Now;
        if (now.Drags.Count == 0 || LXNet.IsClient) return;
        foreach (var (dragger, dragged) in now.Drags)
            if (!dragger.Alive || !dragged.Alive || !IsDown(dragged) || IsDown(dragger) || !Near(dragger, dragged, DragLost))
                now.Released.Add(dragger);
            else Pull(dragger.Here, dragged.Body.Skeleton);
        foreach (var dragger in now.Released) BotRelease(dragger);
        now.Released.Clear();
    }

    static void Pull(Vector3 hip, LXSkeleton body)
    {
        var chest = body.Chest.Rigid;
        var pelvis = body.Pelvis.Rigid;
        var aside = (chest.Position - hip).Flat;
        var beside = aside.LengthSquared() < 0.01f ? Vector3.UnitZ : aside.Normalised;
        var pull = ((hip + beside * DragBeside + Vector3.UnitY * DragLift - chest.Position) * 6).Clamped(DragSpeed);
        chest.Velocity = Vector3.Lerp(chest.Velocity, pull with { Y = Math.Clamp(pull.Y, -2, 1.5f) }, 0.4f);
        pelvis.Velocity = Vector3.Lerp(pelvis.Velocity, (pull * 0.85f) with { Y = pelvis.Velocity.Y * 0.85f }, 0.25f);

        // by the strap between his shoulders he comes along on his back
        var spine = body.Chest.Node.Up;
        var face = body.Chest.Node.Forward;
        var over = Vector3.Dot(Vector3.Cross(face, Vector3.UnitY), spine);
        if (face.Y < 0) over = MathF.CopySign(1, over);
        foreach (var part in (ReadOnlySpan<Body>)[chest, pelvis])
            part.Spin += spine * (0.6f * (over * TurnOver - Vector3.Dot(part.Spin, spine)));
    }
}
