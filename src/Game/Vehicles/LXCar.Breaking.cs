namespace Lorvex;

/// <summary>Saplings don't stop a truck.</summary>
public sealed partial class LXCar
{
    // Metres of half a trunk that a car of one tonne breaks; of what an ordinary tree takes from its speed; and how far ahead it breaks.
    const float BreaksATonne = 0.06f;
    const float Slows = 0.25f;
    const float Ahead = 0.2f;

    const double BetweenBreaks = 0.06;

    double nextBreak;

    static readonly Collider[] around = new Collider[16];

    /// <summary>Would it go through that?</summary>
    public bool Breaks(Collider solid) => Breaks(Kind, solid);

    public static bool Breaks(LXVehKind kind, Collider solid)
    {
        var size = solid.Bounds.Size;
        return solid.Node.Name == LXFelled.Tree && MathF.Max(size.X, size.Z) / 2 < BreaksATonne * MathF.Sqrt(kind.Mass / 1000);
    }

    /// <summary>What comes down without a pilot doesn't hang in the trees.</summary>
    internal void PressDown()
    {
        const float above = 1;
        if (Time.Now < nextBreak || Node.Position.Y < LXTrenchField.Now.HeightAt(Node.Position) + above) return;
        nextBreak = Time.Now + BetweenBreaks;
        var count = Physics.InBox(Node.PointToWorld(BodyBox.Centre), BodyBox.Size + new Vector3(0.2f), Node.Rotation, around,
            LXLayers.Ground);
        for (var i = 0; i < count; i++)
            if (around[i].Node.Name == LXFelled.Tree) LXFelled.Fell(around[i], Node.Forward.Heading);
        Array.Clear(around);
    }

    /// <summary>On the host.</summary>
    void BreakThrough()
    {
        var way = Drivetrain.Ahead != 0 ? MathF.Sign(Drivetrain.Ahead) : 0;
        if (Speed < 0.3f || way == 0 || Time.Now < nextBreak) return;
        nextBreak = Time.Now + BetweenBreaks;
        var reach = Ahead + Speed * (float)BetweenBreaks * 2;
        var middle = Node.PointToWorld(BodyBox.Centre + new Vector3(0, 0, way * reach / 2));
        var count = Physics.InBox(middle, BodyBox.Size + new Vector3(0.1f, 0, reach), Node.Rotation, around, LXLayers.Ground);
        for (var i = 0; i < count; i++)
        {
            if (!Breaks(around[i])) continue;
            LXFelled.Fell(around[i], Node.Forward.Heading + (way < 0 ? 180 : 0));
            Body.Velocity *= 1 - Slows / MathF.Max(Kind.Mass / 2600, 1);
        }
        Array.Clear(around);
    }
}
