using System.Collections;

namespace Lorvex.Stages;

/// <summary>
/// How a weapon is carried: one soldier for each way. Then all of them change it, sling it,
/// throw, take it back, drop it and pick it up.
/// </summary>
public sealed partial class PortraitStage
{
    static readonly (string Name, float Speed, float Crouch)[] gaits =
        [("stands", 0, 0), ("walks", 1.4f, 0), ("runs", 3.4f, 0), ("crouches", 0, 1)];

    static readonly (string Name, Vector3 From)[] sides = [("right", new(1.25f, 0.15f, 0.75f)), ("left", new(-1.3f, 0.3f, 0.75f)),
        ("above", new(0.15f, 1.3f, 1.0f))];

    IEnumerator Carries(string id, bool whole)
    {
        var weapon = LXWeaponList.All.First(weapon => weapon.Id == id);
        var carries = Enum.GetValues<LXCarry>();
        var soldiers = carries.Select((_, i) =>
        {
            var soldier = LXSoldierTemplate.Spawn(new Vector3(30 + i * 2, 0, -30));
            LXSkin.Follow(soldier.Body.Skeleton, LXWardrobe.Make(i % 2));
            LXGun.Equip(soldier.Body, weapon);
            // else he takes the weapon off his back again
            soldier.Enabled = false;
            return soldier;
        }).ToArray();

        foreach (var (gait, speed, crouch) in whole ? gaits : gaits[..1])
        {
            yield return Go(1.3f, 0, speed, crouch);
            foreach (var (side, from) in whole ? sides : sides[..1]) yield return Seen($"{id}-{gait}-{side}", _ => from);
        }
        if (whole)
        {
            yield return Go(1, 0);
            yield return Film("changes", 1, _ => sides[0].From);
            foreach (var soldier in soldiers) soldier.Body.Rifle!.Stow();
            yield return Film("slings", 1, Around);
            foreach (var soldier in soldiers) soldier.Body.Throw.Begin(soldier.Here + new Vector3(0, 3, 20), (_, _) => { });
            yield return Film("throws", 1, Around);
            yield return Go(1, 1);
            foreach (var soldier in soldiers) soldier.Body.Rifle!.Unstow();
            yield return Film("unslings", 1, Around);
            foreach (var soldier in soldiers) soldier.Body.Rifle!.Drop(Vector3.UnitZ, hang: false);
            yield return Go(1.5f, 1);
            foreach (var soldier in soldiers) soldier.Body.Arms.PickUp(soldier.Body.Rifle!.Node.Position);
            yield return Film("picks up", 1, Around);
        }
        foreach (var soldier in soldiers) soldier.Node.Destroy();

        // the first soldier in the first way, or each one so many further
        IEnumerator Go(float seconds, int further, float speed = 0, float crouch = 0)
        {
            for (var until = Time.Now + seconds; Time.Now < until;)
            {
                foreach (var (i, soldier) in soldiers.Index())
                {
                    var ahead = soldier.Here + new Vector3(0, 0.4f, 20);
                    soldier.Body.Orders = new LXOrders { Active = true, Face = true, FaceTo = ahead, Move = speed > 0, MoveTo = ahead,
                        Speed = speed, Crouch = crouch, Carry = carries[(i + further) % carries.Length] };
                }
                yield return null;
            }
        }

        static Vector3 Around(int i) => Rotations.Euler(0, i * 60, 0) * new Vector3(0, 0.3f, 1.7f);

        IEnumerator Film(string what, int further, Func<int, Vector3> from)
        {
            for (var i = 0; i < 9; i++)
            {
                yield return Go(what is "throws" or "picks up" ? 0.13f : 0.05f, further);
                yield return Seen($"{id}-{what}-{i}", from);
            }
        }

        IEnumerator Seen(string name, Func<int, Vector3> from)
        {
            Shut();
            foreach (var (i, soldier) in soldiers.Index())
            {
                var at = soldier.Body.Skeleton.Chest.Node.Position + new Vector3(0, -0.02f, 0.15f);
                See(i % 3 / 3f, 1 / 3f, at + from(i), at, 38, i < 3 ? 0.5f : 0, 0.5f);
            }
            yield return Picture(name);
        }
    }
}
