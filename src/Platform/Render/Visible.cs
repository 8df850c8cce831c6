using System.Runtime.InteropServices;

namespace Lorvex.Platform;

/// <summary>
/// All that can be drawn, side by side in memory: each view goes through it with its own eye. Written anew before the
/// cameras of a frame draw, and before one that draws in between.
/// </summary>
static class Visible
{
    readonly record struct Entry(Bounds Bounds, uint Layer, ShadowMode Shadows, VisibleComponent What);

    static readonly List<Entry> entries = [];

    public static void Gather()
    {
        entries.Clear();
        foreach (var one in World.All<VisibleComponent>())
        {
            if (one.ForcedOff) continue;
            var bounds = one.WorldBounds;
            if (!bounds.Empty) entries.Add(new Entry(bounds, 1u << one.Node.Layer, one.Shadows, one));
        }
    }

    public static void AddTo(View view)
    {
        var unwanted = view.ForShadow ? ShadowMode.Off : ShadowMode.Only;
        foreach (ref readonly var entry in CollectionsMarshal.AsSpan(entries))
            if (entry.Shadows != unwanted && (entry.Layer & view.Layers) != 0 && view.Sees(entry.Bounds))
                entry.What.Draw(view);
    }
}
