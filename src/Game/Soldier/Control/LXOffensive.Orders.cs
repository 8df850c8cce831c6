namespace Lorvex;

/// <summary>What players order the bots of their side to do.</summary>
public sealed partial class LXOffensive
{
    /// <summary>The numbers travel over the network.</summary>
    public enum Order { None, Move, Attack, Defend, Suppress }

    public static readonly string[] OrderNames = ["CANCEL", "MOVE", "ATTACK", "DEFEND", "SUPPRESS"];

    /// <summary>Seconds after which everybody has forgotten it.</summary>
    const double OrderTime = 150;

    // Metres from the point of an order to the nearest place around it, and on to each of the next three.
    const float NearestPlace = 2.5f;
    const float BetweenPlaces = 2;

    /// <summary>So often everybody reads of a side's new ones, however many lead its squads.</summary>
    static readonly LXPace news = new(2, 0.1f);

    /// <summary>Who is so near to what he attacks storms it.</summary>
    const float StormRange = 45;

    sealed partial class Memory
    {
        public readonly (Order What, Vector3 Where, double Until)[] Orders = new (Order, Vector3, double)[2];

        /// <summary>By side, see <see cref="LXPace"/>.</summary>
        public readonly double[] NextNews = new double[2];

        public double NextHeard;
    }

    public static bool OrderActive(int side) => side is 0 or 1 && Now.Orders[side].What != Order.None && Time.Now < Now.Orders[side].Until;

    [LXRequest(LXAsk.Order, LXHeard.Alive)]
    static void AskOrder(LXPlayer player, LXNet.PacketReader body)
    {
        var order = (Order)body.ReadByte();
        var point = body.Place();
        if (order <= Order.Suppress) Give(player.Soldier!.Team, order, point, player.Soldier.Name);
    }

    public static void Give(int side, Order order, Vector3 point, string by)
    {
        if (side is not (0 or 1)) return;
        Now.Orders[side] = (order, point, Time.Now + OrderTime);
        Log.Info($"[LX] ordre camp {side} : {order} vers {point.InMetres} par {by}");
        LXNet.Broadcast(LXTell.Order, body =>
        {
            body.Write((byte)side);
            body.Write((byte)order);
            body.Vec(point);
        });
        if (order != Order.None && news.Allows(ref Now.NextNews[side]))
            LXNet.Broadcast(LXTell.Text, body => body.Write($"{by.Trim()} : {OrderNames[(int)order]} order given"));
    }

    [LXMessage(LXTell.Order)]
    static void HearOrder(LXNet.PacketReader body)
    {
        var side = body.ReadByte();
        var order = (Order)body.ReadByte();
        var point = body.Vec();
        if (side < 2 && order <= Order.Suppress) Now.Orders[side] = (order, point, Time.Now + OrderTime);
    }

    /// <summary>Each finds his own place around the point.</summary>
    static void Obey(int side)
    {
        var now = Now;
        var (order, point, _) = now.Orders[side];
        var noise = order == Order.Suppress && Time.Now >= now.NextHeard;
        if (noise) now.NextHeard = Time.Now + 2;

        for (var i = 0; i < now.Bots.Count; i++)
        {
            var bot = now.Bots[i];
            // turned by the golden angle, like the seeds of a sunflower: nobody stands in another's place
            var (sin, cos) = MathF.SinCos(i * 137.5f * Angles.ToRadians);
            var own = point + (NearestPlace + BetweenPlaces * (i % 4)) * new Vector3(sin, 0, cos);
            var way = point - bot.Here;
            bot.HasHome = true;
            bot.HasObjective = true;
            bot.Attack = order == Order.Attack;
            bot.Storming = bot.Attack && way.Flat.Length() < StormRange;
            switch (order)
            {
                case Order.Attack:
                    bot.HomeBase = point;
                    bot.HoldRadius = 0;
                    bot.Objective = own;
                    break;
                case Order.Move or Order.Defend:
                    bot.HomeBase = own;
                    bot.HoldRadius = order == Order.Move ? 4 : 10;
                    bot.Objective = point + 30 * way.Normalised;
                    break;
                case Order.Suppress:
                    bot.HomeBase = bot.Here;
                    bot.HoldRadius = 3;
                    bot.Objective = point;
                    if (noise) bot.Eyes.Hear(point + 3 * Rand.InSphere);
                    break;
            }
        }
    }
}
