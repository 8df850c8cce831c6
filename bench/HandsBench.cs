namespace Lorvex.Bench;

/// <summary>
/// What the player's own arms and weapon cost in each frame, at the hip and while he reloads; and his eyes' feeling for them.
/// </summary>
public sealed class HandsBench : Bench
{
    public override void Run()
    {
        Open("-offscreen");
        LXMoveLib.Load();
        var soldier = LXSoldierTemplate.Spawn(default);
        var rifle = LXGun.Equip(soldier.Body, LXWeaponList.Get("akm"));
        var eye = new Node("eye").Add<Camera>().Node;
        Engine.RunFrame();
        var (from, to) = (Matrix4x4.CreateRotationX(0.5f), new Matrix4x4[1000]);
        void Products()
        {
            for (var i = 0; i < to.Length; i++) to[i] = from * to[i];
        }

        void Drive()
        {
            if (!LXVaskView.Now.Drive(soldier, rifle, true, eye.Position, eye.Rotation, eye.Rotation, false, false,
                eye)) throw new InvalidOperationException("no arms");
        }
        Compare("arms and weapon, carried", Drive, "1,000 matrix products", Products);
        rifle.BeginReload(1000);
        rifle.ReloadStartTime = Time.Now - 300;
        Compare("arms and weapon, reloading", Drive, "1,000 matrix products", Products);
        Compare("springs", () => LXFpsFeel.Advance(1, 0.5f, Vector2.UnitY, 2.5f, 0, 3.5f, 1 / 60f), "1,000 matrix products", Products);
    }
}
