namespace Lorvex.App;

/// <summary>What the program shows until the game's own menu is there; Escape quits.</summary>
static class FirstScene
{
    sealed class Watch : Component
    {
        protected override void Frame()
        {
            if (Input.Pressed(Key.Escape)) Engine.Quit();
        }
    }

    public static void Add() => Scenes.Add("Boot", () => new Node("watch").Add<Watch>());
}
