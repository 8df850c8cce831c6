namespace Lorvex;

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
        if (template.Parts is not [{ Mesh: not null }, ..]) template = Whole(template);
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

    readonly Dictionary<Model, Model> whole = [];

    Model Whole(Model file) => whole.TryGetValue(file, out var known) ? known : whole[file] = Scans.Plain(file) ?? file;

    /// <summary>A picture of a bare trunk is nothing but dots, and nobody sees grass from so far.</summary>
    public static bool SeenFromAfar(string plant) =>
        !plant.StartsWith(Planting.SnagName, StringComparison.Ordinal) && !plant.StartsWith("lx_grass", StringComparison.Ordinal);

    /// <param name="farthest">Metres from which on nobody sees them; 0: they are seen as far as they fill a pixel.</param>
    /// <param name="indoors">They stand in a dark room: from further away than this nobody sees in. Metres.</param>
    /// <param name="farPictures">Those that are too far away for detail are drawn as pictures of themselves.</param>
    /// <returns>One for each model.</returns>
    public List<Scattered> Emit(Node parent, string name, bool shadows, float farthest = 0, float indoors = 0, bool farPictures = true)
    {
        var frost = LXWinter.Frost(name);
        var emitted = new List<Scattered>();
        foreach (var template in order)
        {
            var batch = new Scattered { SeenWithin = indoors, Shadows = shadows ? ShadowMode.On : ShadowMode.Off };
            batch.Set(template, copies[template].ToArray(), farthest, farPictures && SeenFromAfar(template.Name), frost);
            new Node(name, parent) { Static = true }.Add(batch);
            if (Planting.PhoneScatter && shadows) field.Planting.ShadowScatter.Add(batch);
            if (Planting.SplitTrees && name is "LX trees extra" or "LX debris" or Planting.Undergrowth)
                field.Planting.NearScatter.Add(batch);
            emitted.Add(batch);
        }
        if (frost != null) Log.Info($"[LX] hiver : {order.Count} plantes / arbres givrés");
        return emitted;
    }
}
