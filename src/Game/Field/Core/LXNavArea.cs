namespace Lorvex;

/// <summary>Where soldiers may walk, and how they are built for it. A battle scene has one; the field fits it to its size.</summary>
public sealed class LXNavArea : Component
{
    public float AgentRadius = 0.36f;
    public float StepHeight = 0.2f;
    public float MaxSlope = 34;
    public Vector3 Size = new(300, 20, 300);

    public Walker Settings() => new(AgentRadius, Step: StepHeight, Slope: MaxSlope);
}
