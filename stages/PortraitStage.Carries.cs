using System.Collections;

namespace Lorvex.Stages;

/// <summary>How a weapon is carried: one soldier for each way.</summary>
public sealed partial class PortraitStage
{
    static readonly (string Name, float Speed, float Crouch)[] gaits = [("stands", 0, 0), ("walks", 1.4f, 0), ("runs", 3.4f, 0), ("crouches", 0, 1)];

    static readonly (string Name, Vector3 From)[] sides = [("right", new(1.25f, 0.15f, 0.75f)), ("left", new(-1.3f, 0.3f, 0.75f)), ("above", new(0.15f, 1.3f, 1.0f))];

    IEnumerator Carries(string id, bool whole)
    {
        var (weapon, carries) = (LXWeaponList.All.First(weapon => weapon.Id == id), Enum.GetValues<LXCarry>());
        var soldiers = carries.Select((_, i) =>
        {
            var soldier = LXSoldierTemplate.Spawn(new Vector3(30 + i * 2, 0, -30));
            LXSkin.Follow(soldier.Body.Body, Recruits.Make(i % 2));
            LXGun.Equip(soldier.Body, weapon);
            return soldier;
        }).ToArray();
        foreach (var (gait, speed, crouch) in whole ? gaits : gaits[..1])
        {
            for (var until = Time.Now + 1.3; Time.Now < until;)
            {
                foreach (var (i, soldier) in soldiers.Index())
                {
                    var ahead = soldier.Here + new Vector3(0, 0.4f, 20);
                    soldier.Body.Orders = new LXOrders { Active = true, Face = true, FaceTo = ahead, Move = speed > 0, MoveTo = ahead, Speed = speed, Crouch = crouch, Carry = carries[i] };
                }
                yield return null;
            }
            foreach (var (side, from) in whole ? sides : sides[..1])
            {
                Shut();
                foreach (var (i, soldier) in soldiers.Index())
                {
                    var at = soldier.Body.Body.Chest.Node.Position + new Vector3(0, -0.02f, 0.2f);
                    See(i % 3 / 3f, 1 / 3f, at + from, at, 38, i < 3 ? 0.5f : 0, 0.5f);
                }
                yield return Picture($"{id}-{gait}-{side}");
            }
        }
        foreach (var soldier in soldiers) soldier.Node.Destroy();
    }
}
