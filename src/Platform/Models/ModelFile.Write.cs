/*
 * Turns a Model into a glTF file on disk, mirrored from the left-handed space in memory to the
 * right-handed one of the format. Write makes a node for each part first, since meshes, skins and
 * clips all look nodes up by a part's place or name. Meshes with their skins follow, then clips,
 * and the result is saved to a draft that replaces the target. One "white" number, found over all
 * parts before any mesh is written, ties the corner colours to the materials. What glTF has no
 * field for goes into extras.
 */
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using System.Text.Json.Nodes;
using SharpGLTF.Memory;
using Gltf = SharpGLTF.Schema2;

namespace Lorvex.Platform;

public static partial class ModelFile
{
    /// <summary>
    /// Everything the model holds, in one file; only textures that have files of their own stay there. Tracks of clips
    /// without parts become bare nodes with the names of their bones.
    /// </summary>
    public static void Write(string file, Model model)
    {
        // A bare file name has no folder part, and CreateDirectory below throws on an empty path.
        file = Path.GetFullPath(file);
        var root = Gltf.ModelRoot.CreateModel();
        root.Asset.Generator = "Lorvex";
        var scene = root.UseScene(0);
        root.DefaultScene = scene;

        var nodes = new List<Gltf.Node>();
        foreach (var part in model.Parts)
        {
            // A parent must stand before its children in model.Parts, as its node is looked up by
            // place. nodes[i] belongs to Parts[i] until the clips are written.
            var node = part.Parent < 0 ? scene.CreateNode(part.Name) : nodes[part.Parent].CreateNode(part.Name);
            // Scale keeps its signs: mirroring before and after it cancels out.
            node.LocalTransform = new(part.Scale, Mirror(part.Rotation), Mirror(part.Position));
            if (part.Solids.Count > 0) Extras(node)["solids"] = new JsonArray([.. part.Solids.Select(solid => WriteSolid(solid, part))]);
            if (part.Particles != null) Extras(node)["particles"] = WriteParticles(part.Particles, model);
            nodes.Add(node);
        }
        WriteMeasures(model, nodes.Count > 0 ? nodes[0] : scene);

        var white = WhiteOf(model);
        // The factor undoes the darkening of corner colours: with white at 26214 it is 2.5, and
        // with nothing brighter than one it is 1.
        var materials = new MaterialWriter(root, Path.GetDirectoryName(file)!, WhitestCorner / white.X);
        // Materials sit inside a glTF mesh, so one mesh worn with two looks has to be written
        // twice.
        var meshes = new Dictionary<Mesh, List<(Material?[] Look, Gltf.Mesh Written)>>();
        for (var i = 0; i < nodes.Count; i++)
        {
            var part = model.Parts[i];
            // particles show themselves to artists as a card, or as the mesh that flies
            var (shown, look) = part.Particles is { } particles ? (particles.Mesh ? particles.Mesh : Shapes.Quad, particles.Materials)
                : (part.Mesh, part.Materials);
            if (shown is not { Positions.Length: > 0 } mesh) continue;
            nodes[i].Mesh = Written(mesh, look);
            if (part.Bones.Length > 0)
                nodes[i].Skin = SkinOf(root, [.. part.Bones.Select((bone, b) => (nodes[bone], Mirror(mesh.BindPoses[b])))]);
            // rougher levels hang on it, numbered
            for (var (rougher, level) = (mesh.Rougher, 1); rougher != null; (rougher, level) = (rougher.Rougher, level + 1))
            {
                // Levels are left out of nodes, which would otherwise no longer match model.Parts.
                // All hang directly on the part, not on each other, and share the skin made from
                // the finest mesh's bind poses.
                var node = nodes[i].CreateNode($"{part.Name}{LevelMark}{level}");
                node.Mesh = Written(rougher, look);
                node.Skin = nodes[i].Skin;
            }
        }
        // Has to come after the meshes: it may append nodes that have no part, and the loop above
        // would look for one.
        foreach (var clip in model.Clips) WriteClip(root, scene, nodes, clip);

        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        // readers never see half a file
        var draft = $"{file}.{Environment.CurrentManagedThreadId}.tmp";
        materials.Save(draft);
        // The draft lies in the target's folder, so this is a rename within one volume. The
        // thread's number in its name keeps two threads that write the same file from sharing a
        // draft.
        File.Move(draft, file, overwrite: true);

        // parts may share a mesh
        Gltf.Mesh Written(Mesh mesh, Material?[] look)
        {
            if (!meshes.TryGetValue(mesh, out var looks)) meshes[mesh] = looks = [];
            // Looks are compared material by material, in order, not as arrays. When none matches,
            // Find gives a default pair, whose Written is null.
            var written = looks.Find(known => known.Look.AsSpan().SequenceEqual(look)).Written;
            if (written == null) looks.Add((look, written = WriteMesh(root, mesh, look, white, materials)));
            return written;
        }
    }

    static JsonNode Extras(Gltf.ExtraProperties of)
    {
        // the library stores a copy, so what was handed over is not what must be filled
        if (of.Extras == null) of.Extras = new JsonObject();
        return of.Extras!;
    }

    static void WriteMeasures(Model model, Gltf.ExtraProperties on)
    {
        if (model.Points.Count > 0) Extras(on)["points"] =
            new JsonObject(model.Points.Select(point => KeyValuePair.Create(point.Key, (JsonNode?)Json(Mirror(point.Value)))));
        if (model.Numbers.Count > 0) Extras(on)["numbers"] =
            new JsonObject(model.Numbers.Select(number => KeyValuePair.Create(number.Key, (JsonNode?)number.Value)));
    }

    static JsonObject WriteSolid(Model.Solid solid, Model.Part part)
    {
        var json = new JsonObject
        {
            ["shape"] = solid.Shape.ToString(),
            ["centre"] = Json(Mirror(solid.Centre)),
            ["rotation"] = Json(Mirror(solid.Rotation)),
            ["size"] = Json(solid.Size),
        };
        // one that looks as it collides needs no second copy
        if (solid.Mesh is { } mesh && mesh != part.Mesh)
        {
            // Flat lists: corner k starts at place 3k of "corners", and "triangles" counts
            // corners, with the triangles of all the mesh's parts in one row.
            json["corners"] = new JsonArray([.. mesh.Positions.Select(Mirror).SelectMany(p => new JsonNode[] { p.X, p.Y, p.Z })]);
            json["triangles"] = new JsonArray([.. mesh.Parts.SelectMany(OtherWinding).Select(corner => (JsonNode)corner)]);
        }
        return json;
    }

    // ---- meshes ----

    const float LeastDirection = 0.01f;

    /// <summary>
    /// The number that says "one" in the model's corner colours. It is lower where some are brighter than that, since glTF knows
    /// nothing above one; and the same in the whole model, so that its materials can make up for it.
    /// </summary>
    static Vector4 WhiteOf(Model model)
    {
        // Starting at one keeps white from rising above 65535 in a model whose colours are all
        // dark.
        var most = Vector4.One;
        foreach (var part in model.Parts)
            for (var mesh = part.Mesh; mesh != null; mesh = mesh.Rougher)
                foreach (var color in mesh.Colors)
                    most = Vector4.Max(most, color);
        var brightest = MathF.Max(most.X, MathF.Max(most.Y, most.Z));
        // Red, green and blue share one number so that hues stay; opacity has its own. With a
        // brightest value of 2.5, white is 26214: one is stored as 26214 and 2.5 as 65535, just
        // short of being clamped.
        var white = MathF.Floor(WhitestCorner / brightest);
        var solid = MathF.Floor(WhitestCorner / most.W);
        return new Vector4(white, white, white, solid);
    }

    static Gltf.Mesh WriteMesh(Gltf.ModelRoot root, Mesh mesh, Material?[] look, Vector4 white, MaterialWriter materials)
    {
        var written = root.CreateMesh(mesh.Name);
        // COLOR_0 alone doesn't tell which value meant one, so the number goes along whenever it
        // isn't 65535.
        if (white != new Vector4(WhitestCorner)) Extras(written)["white"] = Json(white);
        // These are written once and shared by all primitives of the mesh, which differ only in
        // indices and material. LeastDirection is held against squared lengths, so normals and
        // tangents shorter than about 0.1 are replaced.
        var corners = new List<(string, Gltf.Accessor)>
        {
            ("POSITION", Data(root, mesh.Positions.Select(Mirror), AttributeFormat.Float3)),
        };
        // what has no area looks nowhere: glTF wants a direction even so
        if (mesh.Normals.Length > 0) corners.Add(("NORMAL", Data(root, mesh.Normals.Select(static normal =>
            ShortNormal(Mirror(normal.LengthSquared() > LeastDirection ? normal : Vector3.UnitY))), shortNormals)));
        // readers work them out as we do, unless they are special
        if (mesh.Tangents.Length > 0 && !mesh.HasUsualTangents) corners.Add(("TANGENT", Data(root, mesh.Tangents.Select(tangent =>
            MirrorTangent(tangent.AsVector3().LengthSquared() > LeastDirection ? tangent : Vector4.UnitX with { W = tangent.W })),
            AttributeFormat.Float4)));
        // next to brighter ones, white needs saying
        if (mesh.Colors.Length > 0 || white.X < WhitestCorner) corners.Add(("COLOR_0", Data(root, (mesh.Colors.Length > 0 ? mesh.Colors
            : Enumerable.Repeat(Vector4.One, mesh.Positions.Length)).Select(color => Shorts(color * white)), fourShares)));
        var sheets = new[] { mesh.Uv, mesh.Uv2, mesh.Uv3 };
        // glTF numbers them without gaps
        for (var i = 0; i <= Array.FindLastIndex(sheets, sheet => sheet.Length > 0); i++)
        {
            // An empty sheet before a filled one is written as zeros: with only Uv3 filled, the
            // last index is 2 and all three are written. With none filled it is -1 and the loop
            // doesn't run.
            var sheet = sheets[i].Length > 0 ? sheets[i] : new Vector2[mesh.Positions.Length];
            // Normalised shorts hold only 0 to 1, so a second sheet with a single corner outside
            // that range is written as floats.
            corners.Add(($"TEXCOORD_{i}", i == 1 && Array.TrueForAll(sheet, static uv => Vector2.Clamp(uv, Vector2.Zero, Vector2.One) == uv)
                ? Data(root, sheet.Select(static uv => Short(Turn(uv))), shortUv)
                : Data(root, sheet.Select(Turn), AttributeFormat.Float2)));
        }
        if (mesh.Weights.Length > 0)
        {
            // Bone numbers count the skin's joints, which follow the order of part.Bones, not of
            // model.Parts. They are plain numbers, while the weights below are shares of 65535.
            corners.Add(("JOINTS_0",
                Data(root, mesh.Weights.Select(static w => Shorts(new Vector4(w.Bone0, w.Bone1, w.Bone2, w.Bone3))), fourNumbers)));
            corners.Add(("WEIGHTS_0", Data(root, mesh.Weights.Select(static w => ShortPulls(w.Weights)), fourShares)));
        }
        for (var i = 0; i < mesh.Parts.Length; i++)
        {
            var piece = written.CreatePrimitive();
            foreach (var (name, data) in corners) piece.SetVertexAccessor(name, data);
            // a part without triangles keeps its place, and its material, by one that has no area
            piece.SetIndexAccessor(Indices(root, mesh.Parts[i].Length > 0 ? OtherWinding(mesh.Parts[i]) : [0, 0, 0],
                mesh.Positions.Length));
            // A look with fewer materials than the mesh has parts gives null here.
            piece.Material = materials.Write(look.ElementAtOrDefault(i));
        }
        return written;
    }

    static Gltf.Accessor Data<T>(Gltf.ModelRoot root, IEnumerable<T> values, AttributeFormat format) where T : unmanaged
    {
        var all = values.ToArray();
        var size = Unsafe.SizeOf<T>();
        // A stride is needed only where an element is larger than what the format reads: a normal
        // is packed in 8 bytes of which 6 count, so readers must step by 8. Zero means tightly
        // packed, as for a Vector3 read as Float3.
        var view = root.UseBufferView(MemoryMarshal.AsBytes(all.AsSpan()).ToArray(), 0, null, size > format.ByteSize ? size : 0,
            Gltf.BufferMode.ARRAY_BUFFER);
        var accessor = root.CreateAccessor();
        accessor.SetData(view, 0, all.Length, format);
        return accessor;
    }

    static Gltf.Accessor Indices(Gltf.ModelRoot root, int[] corners, int count)
    {
        // Decided by the number of corners in the mesh, not of indices. 65534 corners still take
        // two bytes per index, 65535 take four, so the short 65535, which glTF reserves, is never
        // needed.
        var small = count < ushort.MaxValue;
        var bytes = small
            ? MemoryMarshal.AsBytes(corners.Select(corner => (ushort)corner).ToArray().AsSpan()).ToArray()
            : MemoryMarshal.AsBytes(corners.AsSpan()).ToArray();
        var accessor = root.CreateAccessor();
        accessor.SetIndexData(root.UseBufferView(bytes, 0, null, 0, Gltf.BufferMode.ELEMENT_ARRAY_BUFFER), 0, corners.Length,
            small ? Gltf.IndexEncodingType.UNSIGNED_SHORT : Gltf.IndexEncodingType.UNSIGNED_INT);
        return accessor;
    }

    static Gltf.Skin SkinOf(Gltf.ModelRoot root, (Gltf.Node, Matrix4x4)[] joints)
    {
        // what is worn by one figure shares one skin
        foreach (var known in root.LogicalSkins)
            if (known.JointsCount == joints.Length && Enumerable.Range(0, joints.Length).All(i => known.GetJoint(i) == joints[i]))
                return known;
        var skin = root.CreateSkin();
        skin.BindJoints(joints);
        return skin;
    }

    // ---- clips ----

    static void WriteClip(Gltf.ModelRoot root, Gltf.Scene scene, List<Gltf.Node> nodes, Clip clip)
    {
        var animation = root.CreateAnimation(clip.Name);
        animation.Extras = new JsonObject { ["length"] = clip.Length, ["frameRate"] = clip.FrameRate, ["loops"] = clip.Loops };
        foreach (var track in clip.Tracks)
        {
            // Of equal names the first node counts, as in Rig.
            var node = nodes.Find(node => node.Name == track.Bone);
            // Added to the list so that later clips that move the same bone find this node instead
            // of making another.
            if (node == null) nodes.Add(node = scene.CreateNode(track.Bone));
            if (track.Rotations.Length > 0) animation.CreateRotationChannel(node, Keys(track.Rotations.Select(Mirror)));
            if (track.Positions.Length > 0) animation.CreateTranslationChannel(node, Keys(track.Positions.Select(Mirror)));
        }

        Dictionary<float, T> Keys<T>(IEnumerable<T> frames) =>
            frames.Select((key, i) => (key, i)).ToDictionary(frame => frame.i / clip.FrameRate, frame => frame.key);
    }
}
