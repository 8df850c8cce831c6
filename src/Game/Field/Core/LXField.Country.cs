namespace Lorvex;

/// <summary>The land between the field and the horizon, flat and bare. Nobody walks there, but everybody looks at it.</summary>
public sealed partial class LXField
{
    /// <summary>Metres that it reaches beyond the field.</summary>
    const float CountryWide = 1100;

    /// <summary>Metres of it that lie below the field's edge.</summary>
    const float UnderEdge = 0.5f;

    internal float CountryHeight => y0 - Plan.CountryLow;

    internal void OuterLand()
    {
        if (Headless) return;
        // lines along u and v that lie further and further apart
        var us = Lines(uMin + UnderEdge, uMax - UnderEdge);
        var vs = Lines(vMin + UnderEdge, vMax - UnderEdge);
        var country = new Mesh
        {
            Name = "LX country", Positions = new Vector3[us.Length * vs.Length], Colors = new Vector4[us.Length * vs.Length],
            Uv2 = new Vector2[us.Length * vs.Length],
        };
        Parallel.For(0, us.Length, i =>
        {
            for (var j = 0; j < vs.Length; j++)
            {
                var at = i * vs.Length + j;
                var u = us[i];
                var v = vs[j];
                country.Positions[at] = World(u, v, CountryHeight);
                // it looks like the field that ends there
                country.Colors[at] = GroundMix(u, v, y0);
                if (Plan.Cover != null) country.Colors[at] = CoverTint(country.Colors[at], u, v, y0, out country.Uv2[at]);
            }
        });
        var corners = new List<int>();
        var facesUp = Vector3.Cross(V, U).Y > 0;
        for (var i = 0; i + 1 < us.Length; i++)
            for (var j = 0; j + 1 < vs.Length; j++)
            {
                if (us[i] > uMin && us[i + 1] < uMax && vs[j] > vMin && vs[j + 1] < vMax) continue;
                var a = i * vs.Length + j;
                var (b, c, d) = (a + 1, a + vs.Length, a + vs.Length + 1);
                corners.AddRange((ReadOnlySpan<int>)(facesUp ? [a, b, c, b, d, c] : [a, c, b, b, c, d]));
            }
        country.Parts = [[.. corners]];
        country.RecalculateNormals();
        country.Changed();
        MeshObject(country, mix);

        float[] Lines(float from, float to)
        {
            var wide = Plan.CountryEnd > 0 ? Plan.CountryEnd - (to - from) / 2 : CountryWide;
            var lines = new List<float>();
            for (var (away, step) = (0f, 3f); away < wide; away += step, step *= 1.12f)
                lines.InsertRange(lines.Count / 2, [from - away, to + away]);
            lines.AddRange([from - wide, to + wide]);
            lines.Sort();
            // across the field as well, for the land on its other two sides
            var pieces = (int)((to - from) / 12);
            lines.InsertRange(lines.IndexOf(from) + 1, Enumerable.Range(1, pieces - 1).Select(i => from + (to - from) * i / pieces));
            return [.. lines];
        }
    }
}
