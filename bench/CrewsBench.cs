using System.Reflection;

namespace Lorvex.Bench;

/// <summary>
/// What vehicles add to a battle of 60: bots that decide who drives where and whom their guns shoot at, comrades who sit, sway and look
/// about, and the first look out of a seat.
/// </summary>
public sealed class CrewsBench : Bench
{
    const int Men = 61;
    const int Cars = 8;
    const int Mates = 16;
    const int Frames = 2500;
    const int Arriving = 600;

    static readonly string[] kinds = ["M1114", "DShK", "Ural", "BTR80"];

    public override void Run()
    {
        if (!IsPlayed)
        {
            Play();
            return;
        }
        Open("-offscreen", "-lxsize", "320x180");
        Pictures.DrawOnlyAsked = true;
        foreach (var (_, begin) in LXStartUp.Table.Before) begin();
        foreach (var (_, begin) in LXStartUp.Table.After) begin();
        LXNet.HostOffline("Marko", LXScenes.BakhmutMap, capture: true, 0, Men / 2, Men / 2);
        for (var frame = 0; frame < Arriving && LXBrain.All.Count(static soldier => soldier.Alive) < Men;)
        {
            Engine.RunFrame();
            if (Scenes.Loading) Thread.Sleep(2);
            else frame++;
        }

        List<LXCar> cars = [.. Enumerable.Range(0, Cars).Select(static i =>
        {
            var tent = LXCarTent.Of(i % 2)!;
            return LXCar.Spawn(kinds[i / 2], tent.Spot + tent.Turned.Right * (9 * (i / 2 - 1.5f)), tent.Turned, i % 2)!;
        })];
        // the program compiles its code before anybody boards
        var first = LXBrain.All.First(static man => man.Alive && !man.PlayerControlled);
        cars[first.Team].GetIn(first);
        cars[first.Team].EmptyAll();
        var crews = World.First<LXBotDrive>()!;
        crews.Enabled = false;
        var decide = Of(crews, "Frame");
        var times = new double[Frames];
        var trips = 0;
        for (var i = 0; i < Frames; i++)
        {
            Engine.RunFrame();
            // whoever asks first what stands where pays for all that has moved since
            Physics.Synchronise();
            times[i] = Measure(decide);
            trips = Math.Max(trips, cars.Count(static car => car && LXBotDrive.IsBot(car.DriverBrain)));
        }
        Array.Sort(times);
        var alive = LXBrain.All.Count(static soldier => soldier.Alive);
        Console.WriteLine($"  crews, {alive} alive, {trips} of {Cars} vehicles driven at once: "
            + $"{times.Average():0.000} ms a frame, 99 % under {times[Frames * 99 / 100]:0.00}, at worst {times[^1]:0.00}");

        // two lorries full of men
        foreach (var car in cars)
            if (car) car.Node.DestroyNow();
        cars = [.. Enumerable.Range(0, 2)
            .Select(static i => LXCar.Spawn("Ural", LXCarTent.Of(0)!.Spot + new Vector3(0, 0, 12 * i), default, 0)!)];
        var men = LXBrain.All.Where(static man => man.Alive && LXCar.CarOf(man) == null && !man.PlayerControlled).Take(Mates).ToList();
        for (var i = 0; i < men.Count; i++) cars[i % 2].GetIn(men[i]);
        for (var i = 0; i < 10; i++) Engine.RunFrame();
        var hold = cars.ConvertAll(static car => Of(car, "Late"));
        Compare($"{cars.Sum(static car => car.Riders)} mates sit, sway and look about", () => hold.ForEach(static late => late()),
            "1,000 matrix products", Reference);

        var looks = new double[9];
        for (var i = 0; i < looks.Length; i++)
        {
            var view = new LXVehView();
            looks[i] = Measure(() => view.Open(cars[i % 2]));
            view.Leave();
        }
        Console.WriteLine($"  the first look from a seat: {looks[0]:0.00} ms, later {looks.Skip(1).Average():0.00}");
        LXNet.Leave();
    }

    /// <summary>A component's own part of a frame, to be called by hand.</summary>
    static Action Of(Component component, string part) =>
        component.GetType().GetMethod(part, BindingFlags.Instance | BindingFlags.NonPublic)!.CreateDelegate<Action>(component);

    static readonly Matrix4x4[] products = new Matrix4x4[1000];

    static void Reference()
    {
        for (var i = 0; i < products.Length; i++) products[i] = Matrix4x4.CreateRotationX(0.5f) * products[i];
    }

    static double Measure(Action work)
    {
        var began = Worked;
        work();
        return Worked - began;
    }
}
