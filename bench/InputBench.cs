namespace Lorvex.Bench;

/// <summary>What all game code asks many times a frame: is this action's key held, through the player's bindings.</summary>
public sealed class InputBench : Bench
{
    public override void Run()
    {
        Open("-headless");
        // several times over, or the clock is too coarse
        var keys = Enumerable.Repeat(LXKeys.All, 40).SelectMany(static all => all).Select(static action => action.Code).ToArray();
        var held = 0;
        Compare("is an action's key held", () =>
        {
            foreach (var key in keys) held += LXTouch.GetKey(key) ? 1 : 0;
        }, "the keyboard itself", () =>
        {
            foreach (var key in keys) held += Input.Held(key) ? 1 : 0;
        }, keys.Length);

        var way = 0f;
        Compare("where the player steers", () =>
        {
            for (var i = 0; i < 2000; i++) way += LXTouch.GetAxis("Horizontal") + LXTouch.GetAxis("Vertical");
        }, "the engine's own axes", () =>
        {
            for (var i = 0; i < 2000; i++) way += Input.Axis("Horizontal") + Input.Axis("Vertical");
        }, 4000);
    }
}
