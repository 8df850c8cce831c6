/*
 * Reads a glTF file into a Model: parts, meshes, materials, solids, particles and clips. Read
 * opens the file, lists the nodes as parts, then fills those parts, and afterwards attaches the
 * rougher meshes, the particle settings and the clips, since these refer to parts that must
 * already be there. ReadMesh doesn't read corners directly but builds functions that do, so the
 * same recipe can run now and again later. Positions, rotations and winding are mirrored on the
 * way in; a new kind of data with a direction needs the same.
 */
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using System.Text;
using System.Text.Json.Nodes;
using SharpGLTF.Animations;
using SharpGLTF.Memory;
using SharpGLTF.Validation;
using Gltf = SharpGLTF.Schema2;

namespace Lorvex.Platform;

public static partial class ModelFile
{
    /// <summary>
    /// From any thread, also without a window. Throws when the file is broken; <see cref="Resources"/> turns that into "missing".
    /// </summary>
    /// <param name="stays">The file stays as it is: what takes much room is read again when it is needed, in place of being kept.</param>
    public static Model Read(string file, bool stays = false)
    {
        var root = Open(file);
        // a broken file may claim billions of corners; each takes more than a byte
        var bytes = root.LogicalBuffers.Sum(buffer => (long)buffer.Content.Length);
        if (root.LogicalAccessors.Any(list => list.Count > bytes)) throw new InvalidDataException("it claims more than it holds");
        var model = new Model { Name = Path.GetFileNameWithoutExtension(file) };

        // Gives each node its index in model.Parts. Bones, parents and the later passes go by it,
        // so parts must not be moved or removed while reading.
        var places = new Dictionary<Gltf.Node, int>();
        var levels = new List<(int Place, Gltf.Node Node)>();
        var tops = root.LogicalNodes.Where(node => node.VisualParent == null).ToList();
        // nodes without a common parent get one
        if (tops.Count > 1) model.Parts.Add(new Model.Part { Name = model.Name });
        // With two or more tops the added part has index 0 and becomes their parent; a single top
        // is the root itself and has parent -1.
        foreach (var top in tops) ReadPart(top, tops.Count > 1 ? 0 : -1);

        var body = new Body(root, stays ? file : null);
        var materials = new MaterialReader(root, body);
        // The bind poses are part of the Mesh, so one glTF mesh worn with two skins becomes two
        // meshes, while nodes with the same pair share one.
        var meshes = new Dictionary<(Gltf.Mesh, Gltf.Skin?), Mesh>();
        var bindPoses = new Dictionary<Gltf.Skin, Matrix4x4[]>();
        foreach (var (node, place) in places)
        {
            var part = model.Parts[place];
            if (node.Mesh != null)
            {
                if (!meshes.TryGetValue((node.Mesh, node.Skin), out part.Mesh)) meshes[(node.Mesh, node.Skin)] = part.Mesh =
                    ReadMesh(node.Mesh, PosesOf(node.Skin), body);
                // One material for each primitive, in their order. ReadMesh keeps that order in
                // its parts, empty ones too, so both lists match by index.
                part.Materials = [.. node.Mesh.Primitives.Select(piece => materials.Read(piece.Material))];
                if (node.Skin != null) part.Bones = [.. node.Skin.Joints.Select(joint => places[joint])];
            }
            if (node.Extras?["particles"] != null)
            {
                // Mesh and materials move from the part to its particles, so the part itself no
                // longer has a mesh. The other settings wait for the pass below.
                part.Particles = new Particles { Mesh = part.Mesh, Materials = part.Materials };
                part.Mesh = null;
                part.Materials = [];
            }
            foreach (var solid in node.Extras?["solids"] as JsonArray ?? []) part.Solids.Add(ReadSolid(solid!, part));
            ReadMeasures(node);
        }
        // Sorted by name, so that level 1 is attached before level 2 looks for the end of the
        // chain.
        foreach (var (place, node) in levels.OrderBy(level => level.Node.Name, StringComparer.Ordinal))
        {
            var mesh = model.Parts[place].Mesh;
            var count = 1;
            // Walks to the roughest mesh so far and counts the chain. With just the finest one
            // count is 1, so a node ending in the mark and 1 fits, and after it 2. A second part
            // with the same mesh finds count already further on, so its level 1 is passed over.
            for (; mesh?.Rougher != null; mesh = mesh.Rougher) count++;
            // parts may share a mesh: its levels come once
            if (mesh != null && node.Name.EndsWith($"{LevelMark}{count}")) mesh.Rougher = ReadMesh(node.Mesh, PosesOf(node.Skin), body);
        }
        // when all of them are there: some are others' children
        foreach (var (node, place) in places)
            if (model.Parts[place].Particles is { } particles)
                ReadParticles((JsonObject)node.Extras!["particles"]!, particles, model);
        // After the nodes, so a point or number on a scene replaces one of the same name on a
        // node.
        foreach (var scene in root.LogicalScenes) ReadMeasures(scene);
        model.Clips.AddRange(root.LogicalAnimations.Select(ReadClip));
        return model;

        // one list for all that one figure wears, near and far: who draws it sees at once that its bones are the same
        Matrix4x4[]? PosesOf(Gltf.Skin? skin)
        {
            if (skin == null) return null;
            if (!bindPoses.TryGetValue(skin, out var poses)) bindPoses[skin] = poses = [.. skin.InverseBindMatrices.Select(Mirror)];
            return poses;
        }

        void ReadPart(Gltf.Node node, int parent)
        {
            var pose = node.LocalTransform.GetDecomposed();
            // The index is taken before the part is added, so it is the place the part is about to
            // get. Parents thereby stand before their children in the list. A node reached twice
            // would otherwise be read again, without end if it were its own descendant.
            if (!places.TryAdd(node, model.Parts.Count)) throw new InvalidDataException($"\"{node.Name}\" hangs in two places");
            model.Parts.Add(new Model.Part
            {
                Name = node.Name ?? "", Parent = parent, Position = Mirror(pose.Translation), Rotation = Mirror(pose.Rotation), Scale =
                    pose.Scale,
            });
            var own = places[node];
            foreach (var child in node.VisualChildren)
                if (child.Mesh != null && child.Name?.StartsWith(node.Name + LevelMark) == true) levels.Add((own, child));
                else ReadPart(child, own);
        }

        void ReadMeasures(Gltf.ExtraProperties on)
        {
            foreach (var (name, point) in on.Extras?["points"] as JsonObject ?? []) model.Points[name] = Mirror(Vector(point).AsVector3());
            foreach (var (name, number) in on.Extras?["numbers"] as JsonObject ?? []) model.Numbers[name] = Vector(number).X;
        }
    }

    /// <summary>The first clip of a file.</summary>
    public static Clip? ReadClip(string file) => Read(file).Clips.FirstOrDefault();

    /// <summary>The first material of a file: what shows it there is only a sample.</summary>
    public static Material? ReadMaterial(string file) =>
        Read(file, stays: true).Parts.SelectMany(part => part.Materials).FirstOrDefault(material => material != null);

    /// <summary>
    /// The library asks the callback for the files it needs, so ReadBeside decides what it gets to
    /// see of them.
    /// </summary>
    static Gltf.ModelRoot Open(string file)
    {
        var folder = Path.GetDirectoryName(Path.GetFullPath(file))!;
        var context = Gltf.ReadContext.Create(name => ReadBeside(folder, name));
        context.Validation = ValidationMode.Skip;
        return context.ReadSchema2(Path.GetFileName(file));
    }

    // many models share a picture file: its name stands for it until somebody must really read it
    static ArraySegment<byte> ReadBeside(string folder, string name)
    {
        var path = Path.GetFullPath(Path.Combine(folder, Uri.UnescapeDataString(name)));
        // An ending in capitals isn't matched, and the real content is read instead; TextureOf
        // copes with both, since it looks at the bytes.
        return Path.GetExtension(path) is ".png" or ".jpg" or ".jpeg" ? Encoding.UTF8.GetBytes(path) : File.ReadAllBytes(path);
    }

    static Model.Solid ReadSolid(JsonNode json, Model.Part part)
    {
        var shape = Enum.Parse<Model.SolidShape>(json["shape"]!.GetValue<string>());
        // Simple shapes need no mesh. A convex or mesh solid takes the part's own unless the JSON
        // brings corners, which then win for whatever shape it is.
        var mesh = shape is Model.SolidShape.Convex or Model.SolidShape.Mesh ? part.Mesh : null;
        if (json["corners"] is { } corners)
        {
            // Mirroring turns triangles inside out, so their winding is changed along with the
            // corners. Corners come as one flat list, three numbers each: six numbers are two
            // corners.
            mesh = new Mesh
            {
                Positions = [.. Floats(corners).Chunk(3).Select(p => Mirror(new Vector3(p[0], p[1], p[2])))],
                Parts = [OtherWinding([.. Floats(json["triangles"]).Select(corner => (int)corner)])],
            };
            CheckTriangles(mesh);
            mesh.Changed();
        }
        // The size isn't mirrored: it holds extents, not a direction.
        return new Model.Solid(shape, Mirror(Vector(json["centre"]).AsVector3()), Mirror(Vector(json["rotation"]).AsQuaternion()),
            Vector(json["size"]).AsVector3(), mesh);
    }

    // ---- meshes ----

    static Mesh ReadMesh(Gltf.Mesh from, Matrix4x4[]? bindPoses, Body body)
    {
        // pieces may share their corners, or have some of their own
        var pools = from.Primitives.DistinctBy(piece => piece.GetVertexAccessor("POSITION")).ToList();
        // The first corner of each pool in the joined lists, by its POSITION accessor. Pools of
        // 100 and 50 corners start at 0 and 100, so corner 7 of the second one becomes 107.
        var starts = new Dictionary<Gltf.Accessor, int>();
        var count = 0;
        foreach (var pool in pools)
        {
            starts[pool.GetVertexAccessor("POSITION")] = count;
            count += pool.GetVertexAccessor("POSITION").Count;
        }

        // Nothing is read from the body yet by the direct recipes; they run in lists.Read. Where
        // normals or the second texture coordinates lie in the short form they are unpacked,
        // otherwise they are gathered as floats. The value given for missing corners matters when
        // some pools have the attribute and others don't; when none has it, the list is empty.
        var lists = new CornerLists(count,
            Gather("POSITION", AttributeFormat.Float3, data => data.AsVector3Array(), default, Mirror),
            Packed<ulong, Vector3>("NORMAL", shortNormals, static normal => Mirror(OfShortNormal(normal)))
                ?? Gather("NORMAL", AttributeFormat.Float3, data => data.AsVector3Array(), Vector3.UnitY, Mirror),
            Gather("TANGENT", AttributeFormat.Float4, data => data.AsVector4Array(), Vector4.UnitX, MirrorTangent),
            Colors(),
            Gather("TEXCOORD_0", AttributeFormat.Float2, data => data.AsVector2Array(), default, Turn),
            Packed<uint, Vector2>("TEXCOORD_1", shortUv, static uv => Turn(OfShort(uv)))
                ?? Gather("TEXCOORD_1", AttributeFormat.Float2, data => data.AsVector2Array(), default, Turn),
            Gather("TEXCOORD_2", AttributeFormat.Float2, data => data.AsVector2Array(), default, Turn),
            [.. from.Primitives.Select(Triangles)]);
        var mesh = new Mesh { Name = from.Name ?? "", Corners = lists.Read(body.Now, Lists.Own) };
        if (bindPoses != null)
        {
            // Weights are read now and kept, as they aren't part of the lists that can be read
            // again. Corners of a pool without them hang wholly on bone 0.
            var bones = Pulls("JOINTS_0", fourNumbers, default);
            var weights = Pulls("WEIGHTS_0", fourShares, Vector4.UnitX);
            mesh.Weights = [.. bones.Zip(weights,
                (bone, weight) => new BoneWeight((int)bone.X, (int)bone.Y, (int)bone.Z, (int)bone.W, Whole(weight)))];
            mesh.BindPoses = bindPoses;
            // Checked here because a bone number from the file would later be used as an index
            // into the poses.
            if (mesh.Weights.Any(w => Math.Max(Math.Max(w.Bone0, w.Bone1), Math.Max(w.Bone2, w.Bone3)) >= mesh.BindPoses.Length))
                throw new InvalidDataException($"{mesh} hangs on bones that it doesn't have");
        }
        // Checked before Changed and before anyone can use the mesh: a broken file must fail here,
        // as an InvalidDataException.
        CheckTriangles(mesh);
        mesh.Changed();
        if (body.Later is { } later) mesh.Source = lists.From(later);
        return mesh;

        Func<Bytes, Lists, Vector4[]> Colors()
        {
            // The extras say which stored value stands for white; without them it is
            // WhitestCorner, and then the second way gives the colours just as the file has them.
            var white = from.Extras?["white"] is { } said ? Vector(said) : new Vector4(WhitestCorner);
            return Packed<ulong, Vector4>("COLOR_0", fourShares, color => OfShorts(color) / white)
                ?? Gather("COLOR_0", AttributeFormat.Float4, data => data.AsColorArray(1), Vector4.One,
                    color => color * WhitestCorner / white);
        }

        Vector4[] Pulls(string name, AttributeFormat packed, Vector4 missing) => (Packed<ulong, Vector4>(name, packed, OfShorts)
            ?? Gather(name, AttributeFormat.Float4, data => data.AsVector4Array(), missing, static pull => pull))(body.Now, Lists.Own);

        // none unless all of them lie there in that way: others write them in many
        Func<Bytes, Lists, T[]>? Packed<TPacked, T>(string name, AttributeFormat packed, Func<TPacked, T> unpack)
            where TPacked : unmanaged where T : unmanaged =>
            pools.TrueForAll(pool => Lies<TPacked>(pool.GetVertexAccessor(name), packed))
                ? Unpacked(Gather<TPacked>(name, packed, static _ => [], default, static value => value), count, unpack) : null;

        // True when the bytes can be copied straight into an array of T. The distance between
        // elements must be exactly the size of T: a Vector3 at a stride of 12 passes, one
        // interleaved with normals at 24 doesn't. A stride of 0 means closely packed. The sum is
        // made in long, so a huge count can't wrap round and pass.
        bool Lies<T>(Gltf.Accessor? data, AttributeFormat format) where T : unmanaged =>
            data is { IsSparse: false, SourceBufferView: { } view } && data.Format == format && body.Holds(view.Content)
            && (view.ByteStride > 0 ? view.ByteStride : format.ByteSize) == Unsafe.SizeOf<T>()
            && data.ByteOffset + (long)data.Count * Unsafe.SizeOf<T>() <= view.Content.Count;

        Func<Bytes, Lists, T[]> Gather<T>(string name, AttributeFormat packed, Func<Gltf.Accessor, IReadOnlyList<T>> unpack, T missing,
            Func<T, T> turn) where T : unmanaged
        {
            var found = pools.FindAll(pool => pool.GetVertexAccessor(name) != null);
            var places = found.ConvertAll(pool => (First: starts[pool.GetVertexAccessor("POSITION")], Data: pool.GetVertexAccessor(name)));
            // as we write it ourselves: no need to unpack one by one
            if (places.TrueForAll(place => Lies<T>(place.Data, packed)))
                return ListOf([.. places.Select(place => (place.First, place.Data.Count,
                    place.Data.SourceBufferView.Content.Offset + place.Data.ByteOffset))], count, missing, turn);
            // Other layouts are unpacked by the library here and now. The function made from them
            // just hands out this array, so it stays in memory even when the rest is read again
            // from the file.
            var all = new T[count];
            Array.Fill(all, missing);
            foreach (var (first, data) in places)
            {
                var values = unpack(data);
                for (var i = 0; i < data.Count; i++) all[first + i] = turn(values[i]);
            }
            return Same(all);
        }

        Func<Bytes, Lists, ArraySegment<int>> Triangles(Gltf.MeshPrimitive piece)
        {
            // Lines and points give an empty part and not none, so that the parts stay in step
            // with the materials.
            if (piece.DrawPrimitiveType is Gltf.PrimitiveType.POINTS or Gltf.PrimitiveType.LINES or Gltf.PrimitiveType.LINE_LOOP
                or Gltf.PrimitiveType.LINE_STRIP) return static (_, _) => ArraySegment<int>.Empty;
            var start = starts[piece.GetVertexAccessor("POSITION")];
            if (piece is { DrawPrimitiveType: Gltf.PrimitiveType.TRIANGLES,
                IndexAccessor: { IsSparse: false, SourceBufferView.ByteStride: 0,
                Encoding: Gltf.EncodingType.UNSIGNED_SHORT or Gltf.EncodingType.UNSIGNED_INT } data }
                && body.Holds(data.SourceBufferView.Content))
                return NumbersOf(data.SourceBufferView.Content.Offset + data.ByteOffset, data.Count / 3 * 3,
                    data.Encoding == Gltf.EncodingType.UNSIGNED_INT, start);
            var corners = new List<int>();
            // For strips, fans, single bytes and pieces without indices, where the library works
            // out the triangles. The second and third corner change places because of the
            // mirroring.
            foreach (var (a, b, c) in piece.GetTriangleIndices()) corners.AddRange([start + a, start + c, start + b]);
            return Same<ArraySegment<int>>(corners.ToArray());
        }
    }

    static Func<Bytes, Lists, T> Same<T>(T kept) => (_, _) => kept;

    static Func<Bytes, Lists, T[]> Unpacked<TPacked, T>(Func<Bytes, Lists, TPacked[]> read, int count, Func<TPacked, T> unpack)
        where T : unmanaged => (bytes, lists) =>
    {
        // The packed list is needed just until it is unpacked, so it comes from lent room that is
        // given back at the end; it must not get into the result.
        using var meanwhile = new Lent();
        var packed = read(bytes, meanwhile);
        if (packed.Length == 0) return [];
        var all = lists.Take<T>(count);
        for (var i = 0; i < count; i++) all[i] = unpack(packed[i]);
        return all;
    };

    /// <summary>Corner numbers of two or four bytes, the first of which is <paramref name="start"/>.</summary>
    static Func<Bytes, Lists, ArraySegment<int>> NumbersOf(int at, int count, bool wide, int start) => (bytes, lists) =>
    {
        // The array may be longer than asked for, hence the span cut to count.
        var numbers = lists.Take<int>(count);
        var read = numbers.AsSpan(0, count);
        if (wide) bytes(at, MemoryMarshal.AsBytes(read));
        else
        {
            // into the end of the same room: each is read before something takes its place
            var narrow = MemoryMarshal.Cast<int, ushort>(read)[count..];
            // With 6 numbers the room holds 12 shorts, and these fill places 6 to 11. Writing
            // number 2 covers places 4 and 5, and the last one covers 10 and 11 after place 11 has
            // been read. Going backwards would destroy unread ones.
            bytes(at, MemoryMarshal.AsBytes(narrow));
            for (var i = 0; i < count; i++) read[i] = narrow[i];
        }
        // Triangles that are kept move up over those left out. kept can't pass i, and the three
        // numbers are taken out first, so nothing unread is overwritten.
        var kept = 0;
        for (var i = 0; i < count; i += 3)
        {
            var (a, b, c) = (numbers[i], numbers[i + 1], numbers[i + 2]);
            // a line; a single one stands for a part without triangles
            if (a == b || b == c || c == a) continue;
            numbers[kept] = start + a;
            numbers[kept + 1] = start + c;
            numbers[kept + 2] = start + b;
            kept += 3;
        }
        return new(numbers, 0, kept);
    };

    /// <summary>How a list is made of the file's bytes: from some corner on so many, which lie there.</summary>
    static Func<Bytes, Lists, T[]> ListOf<T>((int First, int Count, int At)[] places, int count, T missing, Func<T, T> turn)
        where T : unmanaged
    {
        if (places.Length == 0) return static (_, _) => [];
        return (bytes, lists) =>
        {
            var all = lists.Take<T>(count);
            // Filling is needed just where a place leaves corners uncovered; a single one that
            // covers all of them overwrites the whole list. Lent room may hold old values, so the
            // gaps can't be left alone.
            if (places.Length > 1 || places[0].Count < count) all.AsSpan(0, count).Fill(missing);
            foreach (var (first, many, at) in places)
            {
                // Bytes are copied in first and then turned in place, so turn sees the file's
                // values and the filled-in ones stay as given.
                var part = all.AsSpan(first, many);
                bytes(at, MemoryMarshal.AsBytes(part));
                foreach (ref var value in part) value = turn(value);
            }
            return all;
        };
    }

    sealed record CornerLists(int Count, Func<Bytes, Lists, Vector3[]> Positions, Func<Bytes, Lists, Vector3[]> Normals,
        Func<Bytes, Lists, Vector4[]> Tangents, Func<Bytes, Lists, Vector4[]> Colors, Func<Bytes, Lists, Vector2[]> Uv,
        Func<Bytes, Lists, Vector2[]> Uv2, Func<Bytes, Lists, Vector2[]> Uv3, Func<Bytes, Lists, ArraySegment<int>>[] Parts)
    {
        public Corners Read(Bytes bytes, Lists lists)
        {
            // Parts come first because Used needs to know how many corner numbers remain in each
            // after the lines were dropped.
            var parts = Array.ConvertAll(Parts, part => part(bytes, lists));
            var used = lists.Used(Count, Array.ConvertAll(parts, static part => part.Count));
            var corners = new Corners
            {
                Positions = Positions(bytes, lists), Normals = Normals(bytes, lists), Tangents = Tangents(bytes, lists),
                Colors = Colors(bytes, lists), Uv = Uv(bytes, lists), Uv2 = Uv2(bytes, lists), Uv3 = Uv3(bytes, lists), Used = used,
                Parts = Array.ConvertAll(parts, part => used != null || part.Count == part.Array!.Length ? part.Array! : [.. part]),
            };
            // Called on the finished corners, so it has to follow the lists above.
            if (corners.Tangents.Length == 0) corners.Tangents = corners.UsualTangents(lists);
            return corners;
        }

        /// <summary>Holds on to nothing else.</summary>
        public Func<Lists, Corners> From(Bytes bytes) => lists => Read(bytes, lists);
    }

    /// <summary>
    /// Brings the weights to a sum of 1, whatever scale they were stored in: (2, 1, 1, 0) becomes
    /// (0.5, 0.25, 0.25, 0). With a sum of 0, which can't be divided by, the first bone gets
    /// everything.
    /// </summary>
    static Vector4 Whole(Vector4 weights)
    {
        var sum = weights.X + weights.Y + weights.Z + weights.W;
        return sum > 0 ? weights / sum : Vector4.UnitX;
    }

    static void CheckTriangles(Mesh mesh)
    {
        foreach (var corners in mesh.Parts)
            foreach (var corner in corners)
                if ((uint)corner >= (uint)mesh.Positions.Length)
                    throw new InvalidDataException($"{mesh} has triangles without corners");
    }

    // ---- clips ----

    static Clip ReadClip(Gltf.Animation from)
    {
        var clip = new Clip { Name = from.Name ?? "", Length = from.Duration };
        // other programs leave notes of their own there
        if (from.Extras is JsonObject extras && extras["frameRate"] is { } rate)
        {
            // The notes give the length as well, because the last key need not lie at the clip's
            // end.
            clip.Length = Vector(extras["length"]).X;
            clip.FrameRate = Vector(rate).X;
            clip.Loops = extras["loops"]?.GetValue<bool>() ?? true;
        }
        // Follows the notes, as it needs the final frame rate. The 1 is for the frame at time 0: 2
        // seconds at 30 frames make 61.
        var frames = (int)MathF.Round(from.Duration * clip.FrameRate) + 1;
        // One track for each node, which gathers its channels; the first rotation and the first
        // translation found there count. Nodes with neither, such as those that just change size,
        // get no track.
        clip.Tracks = [.. from.Channels.Where(channel => channel.TargetNode != null).GroupBy(channel => channel.TargetNode).Select(node =>
            new Clip.Track(
            node.Key.Name ?? "",
            Frames(node.Select(channel => channel.GetRotationSampler()).FirstOrDefault(sampler => sampler != null), Mirror),
            Frames(node.Select(channel => channel.GetTranslationSampler()).FirstOrDefault(sampler => sampler != null), Mirror)))
            // sizes of bones don't change here
            .Where(track => track.Rotations.Length + track.Positions.Length > 0)];
        return clip;

        T[] Frames<T>(Gltf.IAnimationSampler<T>? sampler, Func<T, T> turn)
        {
            if (sampler == null) return [];
            // mostly there is a key for each frame already
            if (sampler.InterpolationMode == Gltf.AnimationInterpolationMode.LINEAR)
            {
                var keys = sampler.GetLinearKeys().ToArray();
                // The keys can be taken over when there is one for each frame and it lies within a
                // hundredth of a frame of its place: at 30 frames a second key 3 must be at 0.1
                // seconds. Otherwise the curve is sampled at each frame's time.
                if (keys.Length == frames && keys.Index().All(key => MathF.Abs(key.Item.Key * clip.FrameRate - key.Index) < 0.01f))
                    return [.. keys.Select(key => turn(key.Value))];
            }
            ICurveSampler<T> curve = sampler.CreateCurveSampler();
            return [.. Enumerable.Range(0, frames).Select(frame => turn(curve.GetPoint(frame / clip.FrameRate)))];
        }
    }
}
