using System.Collections;

namespace Lorvex;

/// <summary>The scenes there are. Whatever else they show is built by the services that hear of them.</summary>
public static partial class LXScene
{
    const float BootSeconds = 0.3f;

    public static void Add()
    {
        Scenes.Add(LXScenes.BootScene, Boot);
        Scenes.Add(LXScenes.MenuScene, Menu);
        Scenes.Add(LXScenes.BattleScene, () => Battle(MapPlan.Current.BaseUA, MapPlan.Current.BaseRU));
        Scenes.Add(LXScenes.EasternScene, () => Battle(new(-CityBase, 0, 0), new(CityBase, 0, 0)));
    }

    static void Boot()
    {
        var eye = MakeCamera("Camera", Vector3.Zero, Quaternion.Identity);
        eye.Clear = CameraClear.Color;
        eye.Background = Color.Black;
        LXPrefs.Load();
        eye.Run(ToMenu());

        static IEnumerator ToMenu()
        {
            yield return null;
            yield return Wait.Real(Engine.Headless ? 0 : BootSeconds);
            // his group's leader may have called him meanwhile
            if (LXBunker.MenuPage != LXBunker.Page.None || !LXBunker.StartHome()) LXScenes.ToMenu();
        }
    }

    static void Menu()
    {
        var eye = MakeCamera("Camera", new Vector3(0, 1.6f, -4), Quaternion.Identity);
        eye.Clear = CameraClear.Color;
        eye.Background = new Color(0.04f, 0.045f, 0.035f);
        new Node("Menu").Add<LXGameState>();
    }

    /// <summary>Metres from the middle of the great city to each side's base: it has a battle scene of its own.</summary>
    internal const float CityBase = 505;

    static void Battle(Vector3 ukraine, Vector3 russia)
    {
        Surroundings.Scene.Sun = new Node("Sun") { Rotation = Rotations.Euler(34, 140, 0) }
            .Add(new Light { Kind = LightKind.Sun, Color = new Color(1, 0.97f, 0.92f), Intensity = 2.1f, Shadows = true });

        new Node("Sky").Add<LXSky>();

        MakeCamera("Battle camera", ukraine + new Vector3(0, 14, -14), Rotations.Euler(30, 0, 0));
        new Node("Walkable area") { Position = new Vector3(0, -8, 0) }.Add<LXNavArea>();
        new Node("Simulation").Add<LXCombat>();

        var bases = new Node("Bases");
        // filled before it wakes: whoever asks for the battle finds its sides
        var director = new Node("Battle director", active: false);
        director.Add<LXBattle>().Teams =
        [
            new() { Name = "UKRAINE", Base = new Node("Ukraine base", bases) { Position = ukraine }, Attack = true },
            new() { Name = "RUSSIA", Base = new Node("Russia base", bases) { Position = russia }, Attack = true },
        ];
        director.Add<LXFrameGuard>();
        director.Active = true;
    }

    public static Camera MakeCamera(string name, Vector3 at, Quaternion rotation)
    {
        var node = new Node(name) { Position = at, Rotation = rotation };
        node.Add<Listener>();
        return Camera.Main = node.Add(new Camera { Near = 0.08f, Far = 1400 });
    }
}
