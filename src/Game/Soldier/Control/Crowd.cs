using System.Runtime.InteropServices;

namespace Lorvex;

/// <summary>Where everybody is in this step, the dead too: noted once, because everybody asks about everybody.</summary>
static class Crowd
{
    public readonly record struct Man(LXBrain Who, Vector3 Here);

    sealed class Memory
    {
        public readonly List<Man> Men = [];

        /// <summary>When it was noted.</summary>
        public double Step = -1;
    }

    public static ReadOnlySpan<Man> Now
    {
        get
        {
            var now = Scenes.Own<Memory>();
            if (now.Step != Time.StepNow)
            {
                now.Step = Time.StepNow;
                now.Men.Clear();
                foreach (var man in LXBrain.All)
                    if (man.Body && man.Body.Skeleton)
                        now.Men.Add(new Man(man, man.Here));
            }
            return CollectionsMarshal.AsSpan(now.Men);
        }
    }

    /// <summary>Somebody has come or is taken away: who asks next notes all anew.</summary>
    public static void Forget()
    {
        var now = Scenes.Own<Memory>();
        now.Step = -1;
        now.Men.Clear();
    }

    /// <summary>Does anybody else stand or lie so near to the line between two places that a part of him could be on it?</summary>
    public static bool MayBeBetween(Vector3 from, Vector3 to, LXBrain one, LXBrain other)
    {
        // metres from a man's middle to his farthest finger
        const float reach = 1.5f;
        var way = to - from;
        var length = way.Length();
        var ahead = way / MathF.Max(length, 1e-6f);
        foreach (ref readonly var man in Now)
        {
            var beside = man.Here - from;
            beside -= ahead * Math.Clamp(Vector3.Dot(beside, ahead), 0, length);
            if (beside.LengthSquared() < reach * reach && man.Who != one && man.Who != other) return true;
        }
        return false;
    }
}
