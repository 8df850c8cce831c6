namespace Lorvex.Bench;

/// <summary>What all game code asks many times a frame, and what the input itself and the watch over the frame rate take.</summary>
public sealed class InputBench : Bench
{
    public override void Run()
    {
        Open("-headless");
        // several times over, or the clock is too coarse
        var keys = Enumerable.Repeat(LXActions.Bound, 40).SelectMany(static all => all).Select(static action => action.Code).ToArray();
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

        // a gamepad that walks and shoots, and two fingers on the glass
        Gamepads.Injected = new Gamepad { LeftStick = Vector2.UnitY, RightTrigger = 1 };
        LXTouchControls.Glass(LXTouchControls.Mode.Soldier);
        Inject.Touch(0, TouchPhase.Began, new(100, 100));
        Inject.Touch(1, TouchPhase.Began, new(600, 300));
        Engine.RunFrame();
        // now they lie there
        Engine.RunFrame();
        Compare("the whole input of a frame", () =>
        {
            for (var i = 0; i < 100; i++)
            {
                LXTouchControls.BeginFrame();
                LXTouchControls.Glass(LXTouchControls.Mode.Soldier);
                LXTouchControls.Pad();
            }
        }, "the keyboard itself", () =>
        {
            foreach (var key in keys) held += Input.Held(key) ? 1 : 0;
        }, 100);

        var pace = new Node().Add<LXPerfMode>();
        Compare("an unchanged picture profile", () =>
        {
            for (var i = 0; i < 100; i++) pace.Watch();
        }, "the keyboard itself", () =>
        {
            foreach (var key in keys) held += Input.Held(key) ? 1 : 0;
        }, 100);
    }
}
