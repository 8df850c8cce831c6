namespace Lorvex;

/// <summary>Tens of thousands of copies of a few plants and things, and who stands where.</summary>
public sealed partial class LXField
{
    /// <summary>What one planter places: copies of models, drawn together, none of them an object of its own.</summary>
    internal sealed class Scatter(LXField field)
    {
        readonly Dictionary<Model, List<Matrix4x4>> copies = [];
        readonly List<Model> order = [];

        public int Count { get; private set; }

        /// <summary>Corners of all copies together.</summary>
        public int Verts { get; private set; }

        public void Add(Model template, in Matrix4x4 place)
        {
            if (template.Parts is not [{ Mesh: { } mesh }, ..]) return;
            if (!copies.TryGetValue(template, out var places))
            {
                copies[template] = places = [];
                order.Add(template);
            }
            places.Add(place);
            Count++;
            Verts += mesh.Positions.Length;
        }

        /// <param name="farthest">Metres from which on nobody sees them; 0: they are seen as far as they fill a pixel.</param>
        /// <param name="farPictures">Those that are too far away for detail are drawn as pictures of themselves.</param>
        public void Emit(Node parent, string name, bool shadows, float farthest = 0, bool farPictures = true)
        {
            var frost = LXWinter.Frost(name);
            foreach (var template in order)
            {
                var batch = new Node(name, parent) { Static = true }.Add<Scattered>();
                // a picture of a bare trunk is nothing but dots
                batch.Set(template, copies[template].ToArray(), farthest, farPictures
                    && !template.Name.StartsWith(SnagName, StringComparison.Ordinal), frost);
                batch.Shadows = shadows ? ShadowMode.On : ShadowMode.Off;
                if (PhoneScatter && shadows) field.ShadowScatter.Add(batch);
                if (SplitTrees && name is "LX trees extra" or "LX debris" or "LX country decor") field.NearScatter.Add(batch);
                if (farthest > 0) field.grasses.Add(batch);
            }
            if (frost != null) Log.Info($"[LX] hiver : {order.Count} plantes / arbres givrés");
        }
    }

    /// <summary>On phones the quality service switches the shadows of these.</summary>
    internal readonly List<VisibleComponent> ShadowScatter = [];

    /// <summary>What the mode for weak machines shows only near the eye.</summary>
    internal readonly List<Scattered> NearScatter = [];

    static bool SplitTrees => PhoneScatter || Switches.Has("-lxpotato");

    /// <summary>What a shovel takes away.</summary>
    readonly List<Scattered> grasses = [];

    static bool PhoneScatter => Device.Mobile && !Headless && !Switches.Has("-exportmap");

    /// <summary>No screen: only what is solid or steers somebody is made.</summary>
    static bool Headless => Engine.Headless && !LXTrenchField.visualInBatch;

    // ---- who stands where ----

    const float PropCell = 2, TreeCell = 1.5f;

    readonly HashSet<long> propCells = [], treeCells = [];

    static long CellKey(int a, int b) => (long)a << 32 | (uint)b;
    static long CellAt(float u, float v, float size) => CellKey((int)MathF.Floor(u / size), (int)MathF.Floor(v / size));

    internal void Occupy(Vector3 w)
    {
        ToUV(w, out var u, out var v);
        propCells.Add(CellAt(u, v, PropCell));
    }

    /// <summary>Does anything stand in the square around a place?</summary>
    bool NearProps(float u, float v, float r) => NearProps(propCells, u, v, r);

    static bool NearProps(HashSet<long> taken, float u, float v, float r)
    {
        for (var i = (int)MathF.Floor((u - r) / PropCell); i <= (int)MathF.Floor((u + r) / PropCell); i++)
            for (var j = (int)MathF.Floor((v - r) / PropCell); j <= (int)MathF.Floor((v + r) / PropCell); j++)
                if (taken.Contains(CellKey(i, j)))
                    return true;
        return false;
    }

    bool NearTree(float u, float v)
    {
        var (a, b) = ((int)MathF.Floor(u / TreeCell), (int)MathF.Floor(v / TreeCell));
        for (var i = a - 1; i <= a + 1; i++)
            for (var j = b - 1; j <= b + 1; j++)
                if (treeCells.Contains(CellKey(i, j)))
                    return true;
        return false;
    }
}
