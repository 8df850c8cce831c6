using System.Collections;

namespace Lorvex.Stages;

/// <summary>What lies on a road is seen, and a hole in it is open; asphalt gives no spade a way in.</summary>
public sealed class RoadStage : Stage
{
    public override string Shows =>
        "a grenade, cases, a magazine and blood on a dirt road and on asphalt; a hole in the one, none in the other";

    public override void Build()
    {
        LXScene.Add();
        LXTrenchField.Boot();
        World.Begin<LXWeather>();
        LXOverrides.Now.TestSky = (int)LXWeather.Sky.Clear;
        LXOverrides.Now.TestTime = 0.33f;
    }

    public override IEnumerator Play()
    {
        foreach (var (map, scene) in new[] { (LXScenes.AndriivkaMap, LXScenes.BattleScene), (LXScenes.BakhmutMap, LXScenes.EasternScene) })
        {
            Prefs.Overlay(LXWinter.PrefKey(map), 0);
            LXScenes.CurrentMap = map;
            yield return Scenes.Load(scene);
            yield return Lie(map);
        }
    }

    IEnumerator Lie(string map)
    {
        var field = LXTrenchField.Now;
        var (_, line) = field.Plan.Roads[0];
        var at = Enumerable.Range(0, 100).Select(i => LXField.Along(line, 20 + 3 * i, out _)).First(place =>
            !field.NoDigZone(field.OnGround(place.X, place.Y)) && (!field.Plan.Asphalt || field.Settlement.OnAsphalt(place.X, place.Y)));
        LXField.Along(line, 20, out var way);
        var middle = field.OnGround(at.X, at.Y);
        var along = field.Toward(way);
        var right = Vector3.Cross(Vector3.UnitY, along);

        var eye = middle - along * 1.1f + Vector3.UnitY * 0.9f;
        Camera.Main!.Node.SetPose(eye, Rotations.Look(middle - eye));
        for (var kind = 0; kind < 2; kind++)
            LXGrenade.Throw(null, smoke: kind == 0, middle + right * (0.25f * kind) + Vector3.UnitY * 0.2f, Quaternion.Identity,
                Vector3.Zero).Due = double.MaxValue;
        var rifle = LXWeaponList.Get("ak74")!;
        var weapon = new Node("weapon") { Position = middle - right * 0.5f + Vector3.UnitY };
        for (var i = 0; i < 12; i++) LXCasings.Eject(weapon.Position, weapon, Vector3.Zero, rifle);
        LXPixelBlood.Impact(middle + right * 0.4f + Vector3.UnitY * 0.4f, Vector3.UnitY, -Vector3.UnitY, 12);
        yield return Wait.Seconds(2);
        yield return Picture($"{map}-1-lies");

        var before = field.H!.HeightAt(middle);
        for (var i = 0; i < 3; i++) field.Dig(middle - 1.3f * along, along);
        var deep = before - field.H.HeightAt(middle);
        Check(field.Plan.Asphalt ? deep == 0 : deep > 1, $"in {map} three strokes dug {deep:0.00} m deep");
        eye = middle - along * 4 + Vector3.UnitY * 1.7f;
        Camera.Main!.Node.SetPose(eye, Rotations.Look(middle - eye));
        yield return Wait.Seconds(0.5);
        yield return Picture($"{map}-2-dug");
        eye = middle - along * 18 + Vector3.UnitY * 1.7f;
        Camera.Main!.Node.SetPose(eye, Rotations.Look(middle - eye));
        yield return Wait.Seconds(0.5);
        yield return Picture($"{map}-3-along");
        Result += $"{map}: {deep:0.00} m deep; ";
    }
}
