using System.Collections;

namespace Lorvex.Stages;

/// <summary>
/// What hands do with weapons: a row of soldiers, each with another one. <c>-lxarms akm,g18</c>:
/// only those, and each act as a series of pictures.
/// </summary>
public sealed class RackStage : Stage
{
    const float Apart = 2.4f;
    const float WallTop = 1.4f;

    static readonly string[] usual = ["akm", "m4a1", "svdm", "pkm", "m890", "p90", "g18", "rpg7"];

    readonly List<LXBrain> row = [];
    readonly List<Camera> eyes = [];
    Camera main = null!;

    public override string Shows => "soldiers aim, fire, reload, rest the weapon on a wall, sling it, drop it and take it up";

    public override void Build()
    {
        var ground = new Playground(120, 2, (_, _) => 0);
        main = ground.Eye.Camera;
        var arms = Switches.Text("-lxarms")?.Split(',') ?? usual;
        for (var i = 0; i < arms.Length; i++)
        {
            var soldier = LXSoldierTemplate.Spawn(new Vector3(i * Apart, 0, 0), 180);
            // he does as he is told, and doesn't run after what he drops
            soldier.Enabled = false;
            LXSkin.Follow(soldier.Body.Skeleton, LXWardrobe.Make(i % 2));
            LXGun.Equip(soldier.Body, LXWeaponList.Get(arms[i]));
            row.Add(soldier);
        }
        ground.Eye.Look(new Vector3((row.Count - 1) * Apart / 2, 1.6f, -9), new Vector3((row.Count - 1) * Apart / 2, 1.1f, 0), 50);
    }

    public override IEnumerator Play()
    {
        yield return Go(1.4f, LXCarry.Aim);
        yield return Seen("aims");
        yield return Fires();
        yield return Reloads();
        yield return Rests();
        yield return Stands("ready", LXWeaponPose.Ready);
        yield return Stands("raised", LXWeaponPose.Raised);
        yield return Slings();
        yield return Drops();
    }

    IEnumerator Fires()
    {
        var level = row.Select(soldier => soldier.Body.Rifle!.Node.Forward.Pitch).ToArray();
        var highest = new float[row.Count];
        for (var shot = 0; shot < 4; shot++)
        {
            foreach (var soldier in row) soldier.Body.Rifle!.Fired(1);
            for (var frame = 0; frame < 5; frame++)
            {
                yield return Go(0.02f, LXCarry.Aim);
                foreach (var (i, soldier) in row.Index())
                    highest[i] = MathF.Max(highest[i], level[i] - soldier.Body.Rifle!.Node.Forward.Pitch);
            }
        }
        yield return Seen("fires");
        yield return Go(1, LXCarry.Aim);
        foreach (var (i, soldier) in row.Index())
        {
            var weapon = soldier.Body.Rifle!;
            Check(highest[i] is > 0.8f and < 25, $"{weapon.Def}: four shots throw the muzzle up by {highest[i]:0.0} degrees");
            Check(MathF.Abs(weapon.Node.Forward.Pitch - level[i]) < 0.8f, $"{weapon.Def}: it doesn't come back after the shots");
        }
    }

    IEnumerator Reloads()
    {
        const float Seconds = 2.5f;
        foreach (var soldier in row) soldier.Body.Rifle!.BeginReload(Seconds);
        foreach (var share in Series(0.1f, 0.17f, 0.3f, 0.45f, 0.6f, 0.74f, 0.87f, 0.97f))
        {
            do yield return Go(0.02f, LXCarry.Aim);
            while (row[0].Body.Rifle!.ReloadProgress is > 0 and var done && done < share);
            yield return Seen($"reloads-{share * 100:00}");
        }
        while (row[0].Body.Rifle!.ReloadProgress > 0) yield return Go(0.02f, LXCarry.Aim);
        yield return Go(0.6f, LXCarry.Aim);
    }

    IEnumerator Rests()
    {
        var wall = Playground.Block("wall", new Vector3((row.Count - 1) * Apart / 2, WallTop / 2, -0.75f),
            new Vector3(row.Count * Apart, WallTop, 0.3f), Playground.Paint(new(0.42f, 0.4f, 0.36f)));
        for (var until = Time.Now + 1.2; Time.Now < until;)
        {
            foreach (var soldier in row)
            {
                var shoulder = soldier.Body.Skeleton.UpperArms[1].Joint!.WorldToAnchor;
                if (LXGun.FindRest(shoulder, -Vector3.UnitZ, 0, out var support)) soldier.Body.Rifle!.Rest(support);
            }
            yield return Go(0.02f, LXCarry.Aim);
        }
        yield return Seen("rests");
        foreach (var soldier in row)
            if (soldier.Body.Rifle is { Def.Pistol: false } weapon)
                Check(weapon.RestBlend == 1, $"{weapon.Def} doesn't lie on the wall");
        wall.Destroy();
    }

    IEnumerator Stands(string name, int stance)
    {
        for (var until = Time.Now + 0.8; Time.Now < until;)
        {
            foreach (var soldier in row)
            {
                soldier.Input.AimPoint = new(soldier.Here.X, 1.4f, -60);
                LXWeaponPose.Drive(soldier, stance);
            }
            yield return Go(0.02f, LXCarry.HighReady);
        }
        yield return Seen(name);
    }

    IEnumerator Slings()
    {
        foreach (var soldier in row)
        {
            // or he would take it in his hands again at once
            soldier.Input.Surrender = true;
            soldier.Body.Rifle!.Stow();
        }
        yield return Go(0.6f, LXCarry.LowReady);
        yield return Seen("slung", new Vector3(-1.0f, 0.3f, 1.5f));
        foreach (var soldier in row)
        {
            Check(soldier.Body.Rifle!.Stowed, $"{soldier.Body.Rifle.Def} isn't on his back");
            soldier.Input.Surrender = false;
            soldier.Body.Rifle.Unstow();
        }
        yield return Go(0.5f, LXCarry.LowReady);
    }

    IEnumerator Drops()
    {
        foreach (var soldier in row) soldier.Body.Rifle!.Drop(-Vector3.UnitZ);
        // a long one rocks on its bipod for a while
        for (var until = Time.Now + 8; Time.Now < until && !row.All(soldier => soldier.Body.Rifle!.Settled);)
            yield return Go(0.2f, LXCarry.LowReady);
        yield return Seen("dropped", new Vector3(-1.5f, 0.6f, -2), 0.7f);
        foreach (var soldier in row)
        {
            Check(soldier.Body.Rifle!.Settled, $"{soldier.Body.Rifle.Def} doesn't come to rest");
            soldier.Body.Rifle.Restore(smooth: true);
        }
        yield return Go(0.8f, LXCarry.HighReady);
        yield return Seen("taken up");
    }

    static float[] Series(params float[] all) => Switches.Has("-lxarms") ? all : [all[1], all[3], all[5], all[6]];

    IEnumerator Go(float seconds, LXCarry carry)
    {
        for (var until = Time.Now + seconds - 0.001; Time.Now < until;)
        {
            foreach (var soldier in row)
                soldier.Body.Orders = new LXOrders { Active = true, Face = true,
                    FaceTo = new Vector3(soldier.Here.X, 1.5f, -60), Carry = carry };
            yield return null;
        }
    }

    /// <summary>Everybody's hands from a step away.</summary>
    IEnumerator Seen(string name, Vector3? from = null, float lower = 0)
    {
        main.Enabled = false;
        foreach (var old in eyes) old.Node.Destroy();
        eyes.Clear();
        var across = (int)MathF.Ceiling(MathF.Sqrt(row.Count * 0.9f));
        var down = (row.Count + across - 1) / across;
        for (var i = 0; i < row.Count; i++)
        {
            var eye = new Node("eye").Add(new Camera
            {
                Viewport = new(i % across / (float)across, 1 - (i / across + 1f) / down, 1f / across, 1f / down),
                FieldOfView = 42,
                Depth = i,
            });
            var at = row[i].Body.Skeleton.Chest.Node.Position + new Vector3(0, 0.05f - lower, -0.3f);
            var place = at + (from ?? new Vector3(1.05f, 0.25f, -0.6f));
            eye.Node.SetPose(place, Rotations.Look(at - place));
            eyes.Add(eye);
        }
        yield return Picture(name);
        // nobody looks until the next one
        foreach (var eye in eyes) eye.Enabled = false;
    }
}
