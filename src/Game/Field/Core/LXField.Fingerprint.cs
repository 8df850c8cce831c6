namespace Lorvex;

/// <summary>What two machines compare.</summary>
public sealed partial class LXField
{
    /// <summary>Of the ground and everything that stands on it: equal on every machine, or something is wrong.</summary>
    public ulong Fingerprint
    {
        get
        {
            var sum = fingerprint;
            if (H != null)
                foreach (var grid in Fine.fine.OfType<HeightGrid>().Prepend(H))
                    foreach (var height in grid.Heights)
                        sum = Mixed(sum, height);
            return sum;
        }
    }

    internal void Remember(Vector3 place, float more) =>
        fingerprint = Mixed(Mixed(Mixed(Mixed(fingerprint, place.X), place.Y), place.Z), more);

    static ulong Mixed(ulong sum, float value) => (sum ^ BitConverter.SingleToUInt32Bits(value)) * 0x100000001B3 + 0x9E3779B9;

    ulong fingerprint;
}
