namespace Lorvex;

/// <summary>Each soldier has a number on the network, for as long as he is there, dead or alive.</summary>
public static partial class LXNet
{
    static readonly Dictionary<LXBrain, ushort> idOf = [];
    static readonly Dictionary<ushort, LXBrain> brainOf = [];
    static double battleStartedAt = -1;

    static void WriteSoldier(BinaryWriter body, ushort id, LXBrain soldier)
    {
        body.Write(id);
    }

    static void Despawn(LXBrain? soldier)
    {
        if (soldier) soldier.Node.Destroy();
    }
}
