namespace Lorvex.Bench;

/// <summary>Dressing soldiers, and moving their clothes with them.</summary>
public sealed class WardrobeBench : Bench
{
    const int Men = 30;

    public override void Run()
    {
        Open("-headless");
        var soldiers = Enumerable.Range(0, Men).Select(static i =>
        {
            var soldier = LXSoldierTemplate.Spawn(new Vector3(i * 2, 0, 0));
            soldier.Team = i % 2;
            soldier.Enabled = false;
            soldier.Equip("akm", "g17", 0);
            return soldier;
        }).ToArray();
        Engine.RunFrame();

        Compare("dressing a soldier", () =>
        {
            foreach (var soldier in soldiers)
            {
                LXSkin.Of(soldier.Body.Skeleton)?.Node.DestroyNow();
                LXSkin.Create(soldier);
            }
        }, "100 nodes", static () =>
        {
            for (var i = 0; i < Men * 100; i++) new Node("node").DestroyNow();
        }, Men);

        var skins = soldiers.Select(static soldier => LXSkin.Of(soldier.Body.Skeleton)!).ToArray();
        Compare("looking whether he has changed", () =>
        {
            foreach (var skin in skins) skin.Refresh();
        }, "10 products of quaternions", () =>
        {
            var turn = Quaternion.Identity;
            for (var i = 0; i < Men * 10; i++) turn *= soldiers[i % Men].Node.LocalRotation;
            soldiers[0].Node.LocalRotation = turn;
        }, Men);
        Compare("bones and arms of a soldier", () =>
        {
            foreach (var skin in skins) skin.Drive();
        }, "66 poses written", () =>
        {
            for (var i = 0; i < Men * 66; i++) soldiers[i % Men].Node.LocalRotation = Quaternion.Identity;
        }, Men);
    }
}
