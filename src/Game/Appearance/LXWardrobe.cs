namespace Lorvex;

/// <summary>The soldiers' model: one skeleton, and whatever can be put on it. A soldier gets only what he wears.</summary>
static class LXWardrobe
{
    const string People = "Lorvex/Soldier3/SK_AAA_Soldier";
    const string Bags = "Lorvex/Soldier2/SK_Modular_Military";

    static volatile Model? people;

    static readonly Lock opening = new();

    /// <summary>Bones stand first in the model, parents before their children.</summary>
    static Model.Part[] joints = [];

    /// <summary>Their names, in the order in which all meshes count them.</summary>
    public static string[] Joints { get; private set; } = [];

    static readonly Dictionary<string, List<(string Slot, Model.Part Part)>> modules = [];

    /// <summary>False when there is no such model. The menu and whoever prepares a battle may come at the same moment.</summary>
    public static bool Open()
    {
        if (people) return true;
        lock (opening) return people || Read();
    }

    static bool Read()
    {
        if (Resources.Get<Model>(People) is not { } model) return false;
        joints = [.. model.Parts.TakeWhile(static part => part.Mesh == null)];
        Joints = [.. model.Parts.Find(static part => part.Bones.Length > 0)!.Bones.Select(bone => model.Parts[bone].Name)];
        modules.Clear();
        foreach (var part in model.Parts)
            if (part.Mesh != null && part.Name.Split("__") is [var module, var slot])
                Shelf(module).Add((slot, part));
        // the bag hangs on a figure of its own, with the same bones
        if (Resources.Get<Model>(Bags)?.Parts.Find(static part => part.Name == "SK_Military_Backpack1_vest") is { } bag)
            Shelf("Backpack").Add(("backpack", bag));
        // only now may others look into it
        people = model;
        return true;

        static List<(string, Model.Part)> Shelf(string module)
        {
            if (!modules.TryGetValue(module, out var shelf)) modules[module] = shelf = [];
            return shelf;
        }
    }

    /// <summary>Somebody who stands about, with nothing on.</summary>
    public static Node Nobody(string name = "Lorvex skin")
    {
        if (!Open()) throw new FileNotFoundException("make the resources first", People);
        var nodes = new Node[joints.Length];
        for (var i = 0; i < nodes.Length; i++)
        {
            nodes[i] = new Node(i == 0 ? name : joints[i].Name, i == 0 ? null : nodes[joints[i].Parent]);
            nodes[i].SetLocalPose(joints[i].Position, joints[i].Rotation);
        }
        return nodes[0];
    }

    /// <summary>A soldier as he comes from the depot; each number wears something else.</summary>
    public static Node Make(int side, int number = 0)
    {
        var man = Nobody();
        Wear(man, new Attire(side, Issue.To(new(side, (int)((uint)number % LXFactions.Squads[side].Length)), number),
            Tape.Usual(side), number));
        return man;
    }

    /// <summary>Things as they would sit on a soldier, without him.</summary>
    public static void Show(Node on, int side, params string[] modules)
    {
        if (!Open()) return;
        var nobody = Nobody();
        nobody.SetParent(on, keepWorldPose: false);
        Wear(nobody, new Attire(side, modules));
    }

    /// <summary>Puts this on him, and takes off what doesn't belong to it. What he already wears stays on.</summary>
    public static void Wear(Node man, Attire attire)
    {
        Node[]? bones = null;
        foreach (var piece in man.Children.ToArray())
            if (piece.Get<SkinnedRenderer>() is { } worn)
            {
                bones = worn.Bones;
                if (!attire.Modules.Contains(ModuleOf(piece.Name))) piece.Destroy();
            }
        foreach (var name in attire.Modules)
        {
            if (!modules.TryGetValue(name, out var shelf)) continue;
            foreach (var (slot, part) in shelf)
            {
                var piece = man.Child(part.Name);
                if (piece == null)
                {
                    piece = new Node(part.Name, man);
                    piece.Add(new SkinnedRenderer { Mesh = part.Mesh, Bones = bones ??= BonesOf(man, part) });
                }
                piece.Get<SkinnedRenderer>()!.Material = Cloth.Of(attire.Of(name, slot));
            }
        }
        man.Find(isHead)!.LocalScale = attire.Head;
    }

    static readonly Predicate<Node> isHead = static node => node.Name == "Head";

    public static string ModuleOf(string piece) => piece.IndexOf("__", StringComparison.Ordinal) is > 0 and var end ? piece[..end] : piece;

    /// <summary>So many men of each squad between them wear whatever the others will.</summary>
    const int Samples = 24;

    /// <summary>What soldiers of this battle will wear. To be made ready before it begins: later that would be felt.</summary>
    public static IEnumerable<Material> Stock() => Issued().Distinct().Select(Cloth.Of);

    /// <summary>Finds their pictures, on any thread.</summary>
    public static void ReadPictures()
    {
        foreach (var picture in Issued().Select(static cut => cut.Picture).Distinct()) Resources.Get<Texture>(picture);
    }

    static IEnumerable<Cloth.Cut> Issued()
    {
        for (var number = 1; number <= Samples; number++)
            for (var side = 0; side < 2; side++)
                for (var squad = 0; squad < LXFactions.Squads[side].Length; squad++)
                {
                    var attire = new Attire(side, Issue.To(new(side, squad), number),
                        new Tape(15, 0, LXFactions.Squad(side, squad).Color), number);
                    foreach (var name in attire.Modules)
                        foreach (var (slot, _) in modules[name])
                            yield return attire.Of(name, slot);
                }
    }

    static Node[] BonesOf(Node man, Model.Part part)
    {
        var byName = new Dictionary<string, Node>();
        Add(man);
        return [.. part.Bones.Select(bone => byName[joints[bone].Name])];

        void Add(Node node)
        {
            byName.TryAdd(node.Name, node);
            foreach (var child in node.Children) Add(child);
        }
    }
}
