namespace Lorvex.Bench;

/// <summary>
/// Everything that lies over a battle: what it costs in a frame with 30 friends in view, fading or not, and with the map open.
/// </summary>
public sealed class ScreensBench : Bench
{
    const int Friends = 30;

    public override void Run()
    {
        Open("-offscreen", "-lxsize", "1920x1080");
        Pictures.DrawOnlyAsked = true;
        new Node("floor") { Position = new Vector3(0, -0.5f, 0) }.Add<BoxCollider>().Size = new Vector3(300, 1, 300);
        LXScene.MakeCamera("eye", Vector3.UnitY, Quaternion.Identity);
        foreach (var (name, begin) in LXStartUp.Table.After)
            if (name is not ("splash" or "server")) begin();
        LXMatch.Bots = [0, 0];
        LXFrontline.Points = true;
        var battle = new Node("battle").Add(new LXBattle { Teams = [new() { Name = "A" }, new() { Name = "B" }], MaxSoldiers = 500 });
        for (var i = 0; i < 5; i++) LXBasePoint.Build(null, ((char)('A' + i)).ToString(), new(i * 30 - 60, 0, 50), i % 3 - 1, home: false);
        for (var i = 0; i < 5; i++) Engine.RunFrame();
        var me = battle.Spawn(0, Vector3.Zero)!;
        battle.OnFoot.Take(me);
        for (var i = 0; i < Friends; i++) battle.Spawn(0, new(i * 3 - 45, 0, 30))!.Enabled = false;
        for (var i = 0; i < 50; i++) Engine.RunFrame();
        for (var i = 0; i < 5; i++) battle.AddKill(new("Marko", 0, "RUSSIA 07", 1, Time.Unscaled + 1000, "AK-74"));

        var pieces = new (Vector4, Vector4, Vector4, long)[2][];
        pieces[0] = new (Vector4, Vector4, Vector4, long)[2000];
        pieces[1] = new (Vector4, Vector4, Vector4, long)[2000];
        void Reference() => pieces[0].CopyTo(pieces[1], 0);
        LXPcHud.IdleFade = false;
        Show("the battle screen");
        LXPcHud.Style = 1;
        Show("the classic one");
        LXPcHud.Style = 0;

        LXMap.Tablet.Open = true;
        for (var i = 0; i < 60; i++) Engine.RunFrame();
        Show("with the map open");
        var map = World.First<LXMap>()!;
        Compare("the front line, once a second", map.DrawFrontLine, "copying 2000 pieces", Reference);

        // where there is something to see
        LXScene.Add();
        LXTrenchField.Boot();
        LXNet.Session = new(LXSessionKind.Guest) { InBattle = true };
        LXScenes.CurrentMap = "Andriivka";
        Scenes.Load(LXScenes.BattleScene);
        do Engine.RunFrame();
        while (Scenes.Loading);
        LXBattle.Instance!.OnFoot.Take(LXBattle.Instance.Spawn(0, LXTrenchField.CityArea.Centre)!);
        LXMap.Tablet.Open = true;
        for (var i = 0; i < 60; i++) Engine.RunFrame();
        map = World.First<LXMap>()!;
        var piece = 0;
        var tape = new DriverTape();
        void Piece() => map.DrawPiece(piece++ % LXMap.Pieces);
        Compare("a piece of the map's picture, one in each frame; the driver may be software", Piece, "copying 2000 pieces", Reference);
        tape.Record(Piece);
        Compare("the engine's part of it", () => tape.Silently(Piece), "copying 2000 pieces", Reference);

        void Show(string what)
        {
            Gui.RunScreens(drawing: true);
            Compare($"{what}, {Painter.Count} pieces", static () => Gui.RunScreens(drawing: true), "copying 2000 pieces", Reference);
        }
    }
}
