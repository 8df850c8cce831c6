namespace Lorvex.Bench;

/// <summary>
/// What players earn, own and look at in the armory: paying 61 of them between 20 vehicles, asking what somebody owns, a frame of each
/// page.
/// </summary>
public sealed class ShopBench : Bench
{
    const int Players = 61;
    const int Cars = 20;
    const int Questions = 1000;

    public override void Run()
    {
        Open("-offscreen", "-lxsize", "1920x1080");
        new Node("floor") { Position = new Vector3(0, -0.5f, 0) }.Add<BoxCollider>().Size = new Vector3(300, 1, 300);
        LXScene.MakeCamera("eye", Vector3.UnitY, Quaternion.Identity);
        LXUiSkin.Apply();
        var numbers = new float[4096];
        void Reference() => numbers.AsSpan().Sort();
        const string reference = "sorting 4096 numbers";

        Compare("owns a weapon", static () => Ask(static () => LXCatalog.Owns("w:akm")), reference, Reference, Questions);
        Compare("the weapon he carries", static () => Ask(static () => LXLocker.EquippedWeapon(0, true)), reference, Reference, Questions);

        LXArmory.Open();
        foreach (var page in (string[])["HUB", "RIFLES", "UNIFORMS", "EQUIPMENT", "DRONES"])
        {
            LXArmory.TestOpen(0, page);
            for (var i = 0; i < 10; i++) Engine.RunFrame();
            Compare($"armory, page {page}, {Painter.Count} pieces", static () => Gui.RunScreens(drawing: true), reference, Reference);
        }
        LXArmory.TestClose();

        var battle = new Node("battle").Add(new LXBattle
        {
            Teams = [new() { Name = "A" }, new() { Name = "B" }],
            MaxSoldiers = Players,
        });
        for (var i = 0; i < Players; i++)
        {
            var soldier = battle.Spawn(i % 2, new(i * 3 - 90, 0, 30))!;
            soldier.PlayerControlled = true;
            soldier.Enabled = false;
        }
        for (var i = 0; i < Cars; i++) LXCar.Spawn("M1114", new(i * 8 - 80, 2, 0), Quaternion.Identity, 0);
        World.Begin<LXPaymaster>();
        for (var i = 0; i < 5; i++) Engine.RunFrame();
        Compare($"paying {Players} players between {Cars} vehicles", static () => LXPaymaster.Pay(0.3f), reference, Reference);
    }

    static void Ask<T>(Func<T> question)
    {
        for (var i = 0; i < Questions; i++) question();
    }
}
