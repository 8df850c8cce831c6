namespace Lorvex;

/// <summary>
/// "-aitest" on a server: beside the tent of side 0 a jeep drives its course with men aboard and is blown up at the end, while the gunner
/// of an armoured car shoots at a mark that moves. The log tells how both do.
/// </summary>
[Order(LXOrder.VehicleTest)]
public sealed class LXCarTest : Component
{
    /// <summary>Seconds into the round.</summary>
    const double StartsAfter = 15;

    // Seconds into the test at which men get in and out, the gun is manned, it shoots, and the jeep is hit.
    const double Boards = 3;
    const double Manned = 6;
    const double Shoots = 10;
    const double GunRests = 30;
    const double Leaves = 43;
    const double Blast = 50;

    // Seconds between two lines about the jeep, and about the gun.
    const double TellsJeep = 5;
    const double TellsGun = 4;

    const int Passengers = 3;

    // Metres between the two, and above the ground where they appear.
    const float Apart = 10;
    const float Drop = 0.6f;

    // The jeep stands until then, in seconds, and winds its way at this throttle.
    const float Stands = 4;
    const float Throttle = 0.55f;

    // Metres before the gun and above it, and to either side of that.
    const float MarkFar = 120;
    const float MarkHigh = 45;
    const float MarkAside = 60;

    LXCar? jeep, armoured;
    double began = -1, nextJeep, nextGun;
    bool boarded, manned, left, over;

    public static void Ensure() => World.Begin<LXCarTest>();

    protected override void Frame()
    {
        if (over || LXFrontGame.Instance is not { On: true, Started: true }) return;
        if (began < 0) Begin();
        else if (Time.Now >= began) TestDrive((float)(Time.Now - began));
    }

    void Begin()
    {
        if (LXBattle.Instance is not { BattleTime: > (float)StartsAfter } || LXCarTent.Of(0) is not { } tent) return;
        began = Time.Now;
        jeep = Put("M1114", tent.Spot);
        Log.Info($"[LX] test : véhicule de test {(jeep ? "créé" : "introuvable")}");
        armoured = Put("BTR80", tent.Spot + tent.Turned * Vector3.UnitX * Apart);
        Log.Info("[LX] test : BTR-80 " + (armoured ? $"créé, {armoured!.Seats.Length} places, arme {armoured.Armed}" : "introuvable"));

        LXCar? Put(string kind, Vector3 at) => LXCar.Spawn(kind, at with { Y = LXTrenchField.Now.HeightAt(at) + Drop }, tent.Turned, 0);
    }

    void TestDrive(float past)
    {
        if (armoured) Gun(armoured!, past);
        if (!jeep)
        {
            over = !armoured || past > GunRests;
            return;
        }
        if (!boarded && past > Boards)
        {
            boarded = true;
            var seated = Board(jeep!, Passengers);
            Log.Info($"[LX] test : {seated} passagers montés, {jeep!.Riders} à bord");
        }
        if (!left && past > Leaves)
        {
            left = true;
            for (var seat = 1; seat < jeep!.Seats.Length; seat++)
                if (jeep.SeatBrain(seat))
                    jeep.GetOut(seat);
            Log.Info($"[LX] test : passagers descendus, {jeep.Riders} à bord");
        }
        if (past > Blast)
        {
            over = true;
            jeep!.Testing = false;
            Log.Info($"[LX] test : roquette contre le véhicule ({jeep.Harm.Health:0} points)");
            LXCombat.Detonate(jeep.Node.Position + 1.6f * jeep.Node.Right + Vector3.UnitY, null, 1.2f);
            Log.Info($"[LX] test : après l'explosion : {jeep.Harm.Health:0} points, détruit={jeep.Wrecked}");
            return;
        }
        jeep!.Testing = true;
        jeep.Drive(past < Stands ? 0 : Throttle, 0.9f * MathF.Sin(0.3f * past), brake: past < Stands);
        if (Time.Now < nextJeep) return;
        nextJeep = Time.Now + TellsJeep;
        Log.Info($"[LX] test : véhicule {jeep.Node.Position:F1} {jeep.SpeedKmh:0} km/h, braquage {jeep.Drivetrain.SteerAngle:0}°, "
            + $"roues au sol {jeep.Drivetrain.WheelsDown}, à bord {jeep.Riders}");
    }

    void Gun(LXCar car, float past)
    {
        if (!manned && past > Manned)
        {
            manned = Board(car, 1) > 0;
            if (manned) Log.Info("[LX] test : tireur du BTR-80 en place");
        }
        if (!manned || past > GunRests || car.Turret is not { } gun) return;
        var here = car.Node.Position;
        var ahead = car.Node.Forward;
        var right = car.Node.Right;
        gun.GunnerInput(here + MarkFar * ahead + MarkAside * MathF.Sin(0.4f * past) * right + MarkHigh * Vector3.UnitY, past > Shoots);
        if (Time.Now < nextGun) return;
        nextGun = Time.Now + TellsGun;
        Log.Info($"[LX] test : BTR-80 tourelle {gun.Yaw:0}° / {gun.Pitch:0}°, munitions {gun.Ammo}"
            + $"{(gun.Reloading ? " (rechargement)" : "")}, bouche {gun.MuzzleWorld:F1}");
    }

    /// <summary>Bots of their side, from the gunner's seat on. Tells how many have got in.</summary>
    static int Board(LXCar car, int most)
    {
        var seated = 0;
        foreach (var soldier in LXBrain.All.ToArray())
            if (seated < most && soldier && soldier.Alive && soldier.Team == car.Team && !soldier.PlayerControlled
                && car.GetIn(soldier, LXCar.Gunner + seated)) seated++;
        return seated;
    }
}
