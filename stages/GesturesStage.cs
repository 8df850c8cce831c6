using System.Collections;

namespace Lorvex.Stages;

/// <summary>
/// What soldiers do with their hands, each as a series of pictures from two sides. <c>-lxshow Smoke,Flag</c>: only those;
/// <c>-lxnear</c>: fewer and larger ones.
/// </summary>
public sealed class GesturesStage : Stage
{
    const float Seconds = 8.2f;

    /// <summary>He has no weapon, and raises one.</summary>
    const string Unarmed = "Unarmed";

    /// <summary>Fewer, and so larger ones.</summary>
    static int Moments => Switches.Has("-lxnear") ? 3 : 6;

    public override string Shows =>
        "signs, cigarette, flag, shovel and all else that hands do, from two sides; -lxshow Smoke,Flag: only those; -lxnear: larger";

    sealed class Paper : Component
    {
        public Picture Sheet = null!;

        protected override void DrawGui() => Gui.Draw(new Rect(0, 0, Window.Width, Window.Height), Sheet);
    }

    readonly List<(string Name, LXBrain Soldier, Picture Sheet)> shown = [];
    Camera eye = null!;

    public override void Build()
    {
        // only the pictures are drawn
        new Playground(120, 2, static (_, _) => 0).Eye.Camera.Enabled = false;
        World.Begin<LXEmote>();
        World.Begin<LXDig>();
        World.Begin<LXGun.Keeper>();
        var asked = Switches.Text("-lxshow")?.Split(',');
        foreach (var kind in (string[])[.. Enum.GetNames<LXEmote.Kind>(), Unarmed])
        {
            if (asked?.Contains(kind) == false) continue;
            var soldier = LXSoldierTemplate.Spawn(new Vector3(shown.Count * 6 - 24, 0, 0), 180);
            LXSkin.Follow(soldier.Body.Skeleton, LXWardrobe.Make(shown.Count % 2, shown.Count));
            if (kind != Unarmed) LXGun.Equip(soldier.Body, LXWeaponList.Get("ak74"));
            soldier.Team = shown.Count % 2;
            // else he takes his weapon again
            soldier.Enabled = soldier.Body.Steering.PatrolEnabled = false;
            shown.Add((kind, soldier, new Picture(1280, 720)));
        }
        eye = new Node("eye").Add(new Camera { FieldOfView = 26, Enabled = false });
    }

    public override IEnumerator Play()
    {
        for (var until = Time.Now + 1; Time.Now < until;) yield return Still();
        foreach (var (name, soldier, _) in shown)
            LXEmote.Apply(soldier, name == Unarmed ? LXEmote.Kind.WeaponUp : Enum.Parse<LXEmote.Kind>(name));
        var begun = Time.Now;
        var swung = 0.0;
        for (var moment = 0; moment < Moments; moment++)
        {
            while (Time.Now - begun < 0.2 + moment * (Seconds / Moments))
            {
                if (Time.Now - swung > 1.45)
                {
                    swung = Time.Now;
                    foreach (var (_, soldier, _) in shown) LXEmote.Swing(soldier);
                }
                yield return Still();
            }
            yield return Wait.EndOfFrame;
            foreach (var (_, soldier, sheet) in shown)
                for (var side = 0; side < 2; side++)
                {
                    var at = soldier.Here + new Vector3(side == 0 ? -0.08f : 0, 0.18f, side == 0 ? 0 : -0.12f);
                    var from = side == 0 ? new Vector3(-0.6f, 0.2f, -4.6f) : new Vector3(4.4f, 0.4f, -1.9f);
                    eye.Node.SetPose(at + from, Rotations.Look(-from));
                    // large ones stand side by side
                    eye.Viewport = Moments == 3 ? new((2 * moment + side) / 6f, 0, 1 / 6f, 1)
                        : new((float)moment / Moments, side == 0 ? 0.5f : 0, 1f / Moments, 0.5f);
                    eye.Draw(sheet);
                }
        }
        eye.Viewport = new(0, 0, 1, 1);
        yield return Mirror();
        var paper = new Node("paper").Add<Paper>();
        foreach (var (name, _, sheet) in shown)
        {
            paper.Sheet = sheet;
            yield return Picture(name);
        }
    }

    sealed class Glass : Component
    {
        protected override void DrawGui()
        {
            for (var i = 0; i < 2; i++) LXPreview.Draw(new Rect(i * Window.Width / 2, 0, Window.Width / 2, Window.Height), 0);
        }
    }

    /// <summary>He is dressed when something changes, and the light goes out behind whoever leaves.</summary>
    IEnumerator Mirror()
    {
        var glass = new Node("glass").Add<Glass>();
        var before = LXPreview.Dressed;
        yield return Wait.Frames(5);
        yield return Picture("mirror-1");
        LXLook.TryKey = "helm";
        LXLook.TryVal = 5;
        LXLook.TryTeam = 0;
        yield return Wait.Frames(3);
        yield return Picture("mirror-2");
        Check(LXPreview.Dressed - before == 2, $"for one change he was dressed {LXPreview.Dressed - before - 1} times");
        // by hand, once around
        Inject.Point(new Vector2(200, 360));
        Inject.Hold(Key.Mouse0, true);
        for (var x = 200; x <= 580; x += 38)
        {
            Inject.Point(new Vector2(x, 360));
            yield return null;
        }
        Inject.Hold(Key.Mouse0, false);
        yield return Wait.Frames(12);
        yield return Picture("mirror-3-turned");
        glass.Node.Destroy();
        LXLook.TryKey = null;
        LXLook.TryVal = -1;
        LXLook.TryTeam = -1;
        yield return Wait.Seconds(0.6f);
        Check(!LXPreview.Lit, "nobody looks, and he still stands there in the light");
    }

    object? Still()
    {
        foreach (var (_, soldier, _) in shown)
            soldier.Body.Orders = new LXOrders { Active = true, Face = true, FaceTo = soldier.Here + new Vector3(0, 0.4f, -20),
                Carry = LXCarry.LowReady };
        return null;
    }
}
