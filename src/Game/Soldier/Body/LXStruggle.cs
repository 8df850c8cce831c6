namespace Lorvex;

/// <summary>How restless a wounded man is: it comes in bursts, and he grows weaker the longer he lies.</summary>
public sealed class LXStruggle
{
    /// <summary>0 none, 3 the most.</summary>
    public static float Power = 2.4f;

    double since, until;
    bool bursts;

    public void Begin() => (since, until, bursts) = (Time.Now, Time.Now + 0.6, false);

    /// <summary>0 he lies still, 1 he throws himself about.</summary>
    public float Strength
    {
        get
        {
            if (Time.Now > until)
            {
                bursts = !bursts;
                until = Time.Now + (bursts ? Rand.Range(1.5f, 4) : Rand.Range(0.35f, 1.1f));
            }
            return Power / 2.4f * (bursts ? 1 : 0.3f) * (1 - 0.4f * Math.Clamp((float)(Time.Now - since) / 90, 0, 1));
        }
    }
}
