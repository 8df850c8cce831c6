namespace Lorvex;

/// <summary>Whoever turns his head sees a hundred new pieces of the ground at once: here the GPU gets them before that, a few a frame.</summary>
public sealed class LXGroundAhead : Component
{
    /// <summary>Metres.</summary>
    const float Reach = 400;

    /// <summary>Pieces that are looked at in a frame.</summary>
    const int Looks = 40;

    List<LXGround> ground = [];
    int next;

    protected override void Start() => ground = World.All<LXGround>().ToList();

    protected override void Frame()
    {
        if (LXLoader.Busy || Camera.Main is not { } eye || ground.Count == 0) return;
        for (var i = 0; i < Looks; i++)
        {
            var piece = ground[next++ % ground.Count];
            if (Vector3.Distance(piece.WorldBounds.Centre, eye.Node.Position) < Reach) piece.Approach();
        }
    }
}
