using System.Collections;

namespace Lorvex;

/// <summary>Bots lose limbs to blasts and a bullet, one after the other: filmed before and after, and each piece that flew off.</summary>
public sealed partial class LXCapture
{
    /// <summary>What happens to each: parts of his body, a shot through the head, or an explosion alone.</summary>
    static readonly string[][] ordeals = [["forearm0", "shin1"], ["headshot"], ["head"], ["upperarm1", "thigh0"], ["hand0", "foot1"],
        ["blast1"], ["blast2"], ["blast2"]];

    /// <summary>Seconds after it.</summary>
    static readonly float[] goreMoments = [0.15f, 0.8f, 2.5f, 5];

    const float HeadshotEnergy = 3200;
    const float TearPower = 1.2f;

    static LXBone PartOf(LXSkeleton body, string name)
    {
        var pair = name.TrimEnd('0', '1') switch
        {
            "forearm" => body.Forearms, "upperarm" => body.UpperArms, "hand" => body.Hands, "thigh" => body.Thighs, "shin" => body.Shins,
            _ => body.Feet,
        };
        return name == "head" ? body.Head : pair[name.EndsWith('1') ? 1 : 0];
    }

    public static IEnumerator GoreTest(Camera like)
    {
        var eye = Tripod("LX gore view", like, 500, 55);
        eye.Near = 0.03f;
        var used = new HashSet<LXBrain>();
        foreach (var (k, ordeal) in ordeals.Index())
        {
            // no blast harms who is in his own base: he only comes when there is nobody else
            if (LXBrain.All.Where(soldier => soldier.Alive && !soldier.PlayerControlled && !soldier.Seated && !used.Contains(soldier)
                && LXSkin.Of(soldier.Body.Skeleton)).MinBy(LXSafeZone.InOwnBase) is not { } soldier)
            {
                Log.Info($"[LX] démembrement : plus de soldat pour le test {k}");
                Miss($"gore_{k}");
                break;
            }
            used.Add(soldier);
            var chest = soldier.Body.Skeleton.Chest.Node.Position;
            yield return Near(eye, chest + new Vector3(2.6f, 0.5f, 1.8f), chest - 0.35f * Up, $"gore_{k}_0_before");

            var first = LXDismember.Gibs.Count;
            Suffer(soldier, chest, ordeal);
            var since = Time.Now;
            foreach (var (q, moment) in goreMoments.Index())
            {
                yield return Wait.Until(() => Time.Now - since >= moment);
                yield return CamShot(eye, $"gore_{k}_{q + 1}_t{moment:0.00}");
                foreach (var (gib, _) in LXDismember.Gibs.Skip(first))
                    Log.Info($"[LX] morceau {NameOf(gib)} à t{moment:0.00} : {(gib ? gib.Position.Told() : "détruit")}");
            }
            yield return Wait.Seconds(1.5);
            var gibs = LXDismember.Gibs.Skip(first).ToArray();
            Log.Info($"[LX] démembrement test {k} ({string.Join('+', ordeal)}) : {gibs.Length} morceaux");
            foreach (var (i, (gib, part)) in gibs.Index())
            {
                var name = NameOf(gib);
                if (gib)
                {
                    yield return Near(eye, gib.Position + new Vector3(0.55f, 0.45f, 0.4f), gib.Position, $"gore_{k}_gib{i}_{name}");
                    Log.Info($"[LX] morceau {name} posé à {gib.Position.Told()} "
                        + $"({Vector3.Distance(gib.Position, chest):0.0} m)");
                }
                if (!part || part.Joint is not { } joint) continue;
                // into the wound that it left, from where the limb was
                var wound = joint.WorldToAnchor;
                var way = (wound - (joint.To?.Position ?? chest)).Normalised;
                yield return Near(eye, wound + 0.45f * way + 0.25f * Up, wound, $"gore_{k}_stump{i}_{name}");
            }
        }
        Log.Info($"[LX] démembrement : fin ({LXDismember.Count} membres arrachés)");
        eye.Node.Destroy();
    }

    /// <summary>"RightFoot": what it was stands last in the name of its node.</summary>
    static string NameOf(Node gib) => gib.Name.Split(' ')[^1];

    static void Suffer(LXBrain soldier, Vector3 chest, string[] ordeal)
    {
        var body = soldier.Body.Skeleton;
        if (ordeal is ["headshot"])
        {
            var way = new Vector3(1, -0.05f, 0.3f).Normalised;
            LXHealth.Hit(null, body.Head, body.Head.Rigid.Position, -way, way, HeadshotEnergy, exits: true, blast: false);
            return;
        }
        var ground = Physics.Ray(chest, -Up, 4, out var hit, LXLayers.Ground) ? hit.Point.Y : chest.Y - 1.1f;
        var centre = new Vector3(chest.X - 0.55f, ground + 0.25f, chest.Z - 0.35f);
        LXCombat.Detonate(centre, null, ordeal[0] switch { "blast1" => 1, "blast2" => 2, _ => 0.5f });
        if (ordeal[0].StartsWith("blast", StringComparison.Ordinal)) return;
        foreach (var part in ordeal) LXCombat.TearOff(soldier.Body, PartOf(body, part), centre, TearPower, null);
    }
}
