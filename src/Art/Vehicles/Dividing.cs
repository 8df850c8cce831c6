using System.Runtime.InteropServices;

namespace Lorvex.Art;

/// <summary>More triangles for the same form.</summary>
static class Dividing
{
    /// <summary>
    /// Long sides are halved until all are short enough, so that a shape can be bent or shaded; neighbours agree, since each decides by the
    /// side alone. What is narrower than <paramref name="narrow"/> stays whole.
    /// </summary>
    public static Shape Finer(this Shape shape, float longest, float narrow = 0)
    {
        for (var again = true; again;)
        {
            again = false;
            var halves = new Dictionary<(int, int), int>();
            foreach (var part in shape.Parts.Values)
            {
                var old = part.ToArray();
                part.Clear();
                for (var i = 0; i < old.Length; i += 3)
                {
                    var (a, b, c) = (old[i], old[i + 1], old[i + 2]);
                    var ab = Long(a, b);
                    var bc = Long(b, c);
                    var ca = Long(c, a);
                    var most = MathF.Max(ab, MathF.Max(bc, ca));
                    if (most <= longest || Wide(a, b, c) < most * narrow)
                    {
                        part.AddRange([a, b, c]);
                        continue;
                    }
                    again = true;
                    // the longest one first, begun at its end
                    if (most == bc) (a, b, c) = (b, c, a);
                    else if (most == ca) (a, b, c) = (c, a, b);
                    var half = Half(a, b);
                    part.AddRange([a, half, c, half, b, c]);
                }
            }

            int Half(int a, int b)
            {
                ref var place = ref CollectionsMarshal.GetValueRefOrAddDefault(halves, a < b ? (a, b) : (b, a), out var known);
                if (known) return place;
                var one = shape.Corners[a];
                var other = shape.Corners[b];
                shape.Corners.Add(one with { Position = (one.Position + other.Position) / 2, Normal = (one.Normal + other.Normal)
                    .Normalised });
                return place = shape.Corners.Count - 1;
            }
        }

        return shape;

        float Wide(int a, int b, int c) => Vector3.Cross(shape.Corners[b].Position - shape.Corners[a].Position,
            shape.Corners[c].Position - shape.Corners[a].Position).Length();

        float Long(int a, int b) => Vector3.Distance(shape.Corners[a].Position, shape.Corners[b].Position);
    }
}
