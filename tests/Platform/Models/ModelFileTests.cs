/*
 * Writes models to glTF files and reads them back, to prove that nothing is lost on the way and
 * that other programs can use the files too. Most tests build the same rich model with Arm(),
 * write it, read it and compare; some look at the file through SharpGLTF instead, as another
 * program would, or have SharpGLTF write it. Several also let go of a mesh's or picture's data
 * after reading, so that it has to be fetched from the file again. The file must therefore stay in
 * place until a test is done with it.
 */
using System.Runtime.InteropServices;
using SharpGLTF.Memory;

namespace Lorvex.Tests;

public sealed class ModelFileTests : InWorld, IDisposable
{
    /// <summary>
    /// The test runner makes a new object for each test, so each one has a folder of its own and
    /// names like arm.glb don't collide.
    /// </summary>
    readonly string folder = Directory.CreateTempSubdirectory("lorvex").FullName;

    /// <summary>
    /// The class names IDisposable again so that the runner comes here and not straight to the base
    /// class. The plain Dispose() call below finds the inherited method, since an explicit one
    /// can't be called by name, so this doesn't call itself.
    /// </summary>
    void IDisposable.Dispose()
    {
        Directory.Delete(folder, recursive: true);
        Dispose();
    }

    /// <summary>An arm of two bones with a cuff, and all that a model can hold.</summary>
    static Model Arm()
    {
        // Chosen to trip up a careless writer: the middle part is empty and must keep its place,
        // or the materials would shift; the first color is brighter than white; one tangent has a
        // negative W; Uv3 is filled while Uv2 is not; and the third corner is shared by two bones.
        var mesh = new Mesh
        {
            Name = "sleeve",
            Positions = [new(0, 0, 0), new(1, 0, 0), new(0, 2, 0), new(0, 0, 3)],
            Normals = [Vector3.UnitX, Vector3.UnitY, Vector3.UnitZ, -Vector3.UnitX],
            Tangents = [new(1, 0, 0, 1), new(0, 1, 0, -1), new(0, 0, 1, 1), new(0, 0, 1, 1)],
            Colors = [new(2, 0, 0, 1), Vector4.One, Vector4.One, Vector4.One],
            Uv = [new(0, 0), new(1, 0), new(0, 0.25f), new(1, 1)],
            Uv3 = [new(0.5f, 0), new(1, 0), new(0, 0.25f), new(1, 1)],
            Parts = [[0, 1, 2], [], [0, 2, 3, 0, 3, 1]],
            Weights = [BoneWeight.Only(0), BoneWeight.Only(1), new(1, 0, 0, 0, new(0.2f, 0.8f, 0, 0)), BoneWeight.Only(1)],
            BindPoses = [Matrix4x4.Identity, Matrix4x4.CreateRotationY(0.5f) * Matrix4x4.CreateTranslation(1, 2, 3)],
        };
        mesh.Changed();
        // two rougher levels
        (mesh.Rougher = mesh.Copy()).Parts = [[0, 1, 2], [], [0, 2, 3]];
        (mesh.Rougher.Rougher = mesh.Copy()).Parts = [[], [], [0, 2, 3]];
        // Part of this has no place among glTF's own material properties, such as _Dirt and
        // _DirtMask, and the emission goes beyond 1. It has to come back all the same.
        var cloth = new Material("Standard") { Name = "cloth", Color = new Color(0.2f, 0.5f, 0.75f, 0.5f) };
        cloth.Blend = Blend.CutOut;
        cloth.TwoSided = true;
        cloth.Set("_Cutoff", 0.75f);
        cloth.Set("_EmissionColor", new Color(3, 2, 1));
        cloth.Set("_Glossiness", 0.25f);
        cloth.Set("_Metallic", 0.5f);
        cloth.Set("_Dirt", new Vector4(1, 2, 3, 4));
        cloth.Texture = Checks("weave", linear: false);
        cloth.Set("_BumpMap", Checks("weave bumps", linear: true));
        cloth.Set("_DirtMask", Checks("dirt", linear: true));
        return new Model
        {
            Parts =
            [
                new() { Name = "arm", Position = new(1, 2, 3), Rotation = Quaternion.Normalize(new(0.1f, 0.2f, 0.3f, 0.9f)) },
                new() { Name = "elbow", Parent = 0, Position = new(0, 0.3f, 0), Scale = new(1, 2, 1) },
                new()
                {
                    Name = "sleeve", Parent = 0, Mesh = mesh, Materials = [cloth, null, new Material("Lorvex/Taped") { Name = "tape" }],
                    Bones = [0, 1],
                    Solids =
                    [
                        new(Model.SolidShape.Box, new(1, 2, 3), Quaternion.Normalize(new(0.5f, 0.1f, 0, 0.8f)), new(4, 5, 6)),
                        new(Model.SolidShape.Convex, default, Quaternion.Identity, Vector3.One, mesh),
                        new(Model.SolidShape.Mesh, default, Quaternion.Identity, Vector3.One,
                            new Mesh { Positions = [new(1, 0, 0), new(0, 1, 0), new(0, 0, 1)], Parts = [[0, 1, 2]] }),
                    ],
                },
            ],
            Points = { ["Cuff"] = new(1, 2, 3) },
            Numbers = { ["Radius"] = 0.1f },
            Clips =
            [
                new Clip
                {
                    // 0.1 seconds at 20 frames a second make three keys, at 0, 0.05 and 0.1. One
                    // track only turns and the other only moves, so an empty list must come back
                    // empty.
                    Name = "wave", Length = 0.1f, FrameRate = 20, Loops = false,
                    Tracks = [new("elbow", [Quaternion.Identity, Quaternion.Normalize(new(0.3f, 0.2f, 0.1f, 1)), Quaternion.Identity], []),
                        new("arm", [], [default, Vector3.UnitX, default])],
                },
            ],
        };
    }

    /// <summary>
    /// The bytes run 0, 7, 14 and so on, so rows or channels that change places show up in a
    /// comparison. Pictures made here differ only in name and in whether they are linear.
    /// </summary>
    static Texture Checks(string name, bool linear)
    {
        var texture = new Texture(4, 2) { Name = name, Linear = linear };
        for (var i = 0; i < texture.Pixels.Length; i++) texture.Pixels[i] = (byte)(i * 7);
        return texture;
    }

    /// <summary>
    /// What the GPU gets of a mesh that nobody keeps is made in lists which others had before, and longer ones than it needs.
    /// </summary>
    [Fact]
    public void WhatIsReadAgainForTheGpuIsTheSameAsAllThatWasReadFirst()
    {
        var file = Path.Combine(folder, "arm.glb");
        ModelFile.Write(file, Arm());
        // The yardstick: this mesh is read the plain way, and what the GPU should get is worked
        // out from its lists. The numbers are narrowed to 16 bits, which is enough for four
        // corners.
        var kept = ModelFile.Read(file).Parts[2].Mesh!;
        var corners = Enumerable.Range(0, kept.CornerCount).Select(at => Corner.Of(kept.Show(null!), at)).ToArray();
        var numbers = kept.Parts.SelectMany(static part => part).Select(static number => (ushort)number).ToArray();

        var mesh = ModelFile.Read(file, stays: true).Parts[2].Mesh!;
        // Once the lists are gone, Freight.Of has to get the shape out of the file again.
        mesh.LetGo();
        // More than one round, so that lists given back at the end of one can be lent out again in
        // the next.
        for (var i = 0; i < 3; i++)
        {
            // full of somebody else's
            using (var others = new Lent())
            {
                // As many entries as the arm needs, 4 corners and 3 + 0 + 6 = 9 numbers, all
                // filled with sevens. They go back at the end of the block, so whatever the
                // freight fails to overwrite shows up as a 7.
                others.Take<Vector3>(4).AsSpan().Fill(new(7));
                others.Take<Vector4>(4).AsSpan().Fill(new(7));
                others.Take<int>(9).AsSpan().Fill(7);
            }
            var freight = Freight.Of(mesh);
            // Only the first Count entries belong to this mesh; a lent list may be longer, and
            // what follows is somebody else's. The same goes for the numbers, of which the lengths
            // of the parts add up to 9.
            Assert.Equal(corners, freight.Corners[..freight.Count]);
            Assert.Equal(numbers, MemoryMarshal.Cast<byte, ushort>(freight.Numbers)[..freight.Parts.Sum()].ToArray());
            Assert.Equal(kept.Parts.Select(static part => part.Length), freight.Parts);
            // Only after the checks, because the lists may go to somebody else from here on.
            freight.Give();
        }
    }

    /// <summary>Others cut off what is brighter than white: so corners are written darker, and their material makes up for it.</summary>
    [Fact]
    public void OtherProgramsSeeBrightCornersAsBrightAsWeDo()
    {
        var file = Path.Combine(folder, "arm.glb");
        var arm = Arm();
        var cloth = arm.Parts[2].Materials[0]!;
        var sleeve = arm.Parts[2].Mesh!;
        // A normal and a tangent without a direction. glTF wants both to have length 1, so the
        // writer has to put something valid in their place, as the loop below checks.
        sleeve.Normals[3] = default;
        sleeve.Tangents[3] = new(0, 0, 0, 1);
        ModelFile.Write(file, arm);

        var settings = new SharpGLTF.Schema2.ReadSettings { Validation = SharpGLTF.Validation.ValidationMode.Skip };
        var root = SharpGLTF.Schema2.ModelRoot.Load(file, settings);
        foreach (var piece in root.LogicalMeshes.SelectMany(mesh => mesh.Primitives))
        {
            var colors = piece.GetVertexAccessor("COLOR_0").AsColorArray();
            // A color that clamping to 0 and 1 leaves unchanged was within that range already.
            Assert.All(colors, color => Assert.Equal(color, Vector4.Clamp(color, Vector4.Zero, Vector4.One)));
            Assert.All(piece.GetVertexAccessor("NORMAL").AsVector3Array(), normal => Assert.Equal(1, normal.Length(), 1e-3f));
            Assert.All(piece.GetVertexAccessor("TANGENT").AsVector4Array(),
                tangent => Assert.Equal((1, 1), (tangent.AsVector3().Length(), Math.Abs(tangent.W))));
            // The colors of the other pieces are only checked for their range; the product below
            // needs the cloth's own factor.
            if (piece.Material?.Name != cloth.Name) continue;
            var factor = piece.Material.FindChannel("BaseColor")!.Value.Color;
            // What counts is the product of the material's factor and the corner's color. A red of
            // 2 may be written as 1 if the factor doubles, and a white corner then has to get
            // darker by as much. The factor is linear, so our color is converted first.
            Assert.Equal(cloth.Color.ToLinear().X * sleeve.Colors[0].X, factor.X * colors[0].X, 1e-3f);
            Assert.Equal(cloth.Color.ToLinear().Y, factor.Y * colors[1].Y, 1e-3f);
        }
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void EverythingComesBackAsItWas(bool letGo)
    {
        var file = Path.Combine(folder, "arm.glb");
        var arm = Arm();
        ModelFile.Write(file, arm);
        var read = ModelFile.Read(file, stays: true);
        if (letGo)
        {
            // The lists and pixels are dropped here, so the same comparisons below now test what
            // is fetched from the file a second time.
            read.Parts[2].Mesh!.LetAllGo();
            read.Parts[2].Materials[0]!.Texture!.LetGo();
        }

        // Compared field by field, since the parts also hold meshes and materials, which are
        // different objects after reading.
        Assert.Equal(arm.Parts.Select(part => (part.Name, part.Parent, part.Position, part.Scale)),
            read.Parts.Select(part => (part.Name, part.Parent, part.Position, part.Scale)));
        Assert.Equal(arm.Parts[0].Rotation, read.Parts[0].Rotation);
        Assert.Equal(arm.Points, read.Points);
        Assert.Equal(arm.Numbers, read.Numbers);

        var was = arm.Parts[2].Mesh!;
        var now = read.Parts[2].Mesh!;
        // These lists must match exactly, with no tolerance. Whatever the writer does to store
        // them has to be undone without rounding.
        Assert.Equal(was.Positions, now.Positions);
        Assert.Equal(was.Normals, now.Normals);
        Assert.Equal(was.Tangents, now.Tangents);
        Assert.Equal(was.Colors, now.Colors);
        Assert.Equal(was.Uv, now.Uv);
        Assert.Equal(was.Uv3, now.Uv3);
        Assert.Equal(was.Parts, now.Parts);
        Assert.Equal(was.Weights, now.Weights);
        Assert.Equal(was.BindPoses, now.BindPoses);
        Assert.Equal(was.Bounds, now.Bounds);
        Assert.Equal(was.Rougher!.Parts, now.Rougher!.Parts);
        Assert.Equal(was.Rougher.Rougher!.Parts, now.Rougher.Rougher!.Parts);
        Assert.Equal(arm.Parts[2].Materials[0]!.Texture!.Pixels, read.Parts[2].Materials[0]!.Texture!.Pixels);
        Assert.Equal(arm.Parts[2].Bones, read.Parts[2].Bones);

        var box = read.Parts[2].Solids[0];
        var own = read.Parts[2].Solids[1];
        var other = read.Parts[2].Solids[2];
        Assert.Equal(arm.Parts[2].Solids[0], box);
        // A solid that uses the mesh of its own part must get that very object back, not a second
        // one with the same corners. The third solid has a mesh of its own, which is compared by
        // content.
        Assert.Same(now, own.Mesh);
        Assert.Equal(arm.Parts[2].Solids[2].Mesh!.Positions, other.Mesh!.Positions);
        Assert.Equal([0, 1, 2], other.Mesh.Parts[0]);

        var clip = read.Clips.Single();
        Assert.Equal(("wave", 0.1f, 20f, false), (clip.Name, clip.Length, clip.FrameRate, clip.Loops));
        Assert.Equal(arm.Clips[0].Tracks[0].Rotations, clip.Tracks[0].Rotations);
        Assert.Equal(arm.Clips[0].Tracks[1].Positions, clip.Tracks[1].Positions);
    }

    /// <summary>Other programs work tangents out as we do, and look for pictures among the lists of corners.</summary>
    [Fact]
    public void WhatCanBeWorkedOutIsntKeptAndOthersReadTheRest()
    {
        var file = Path.Combine(folder, "sign.glb");
        var sign = new Mesh
        {
            Positions = [new(0, 0, 0), new(0, 1, 0), new(1, 1, 0), new(1, 0, 0)], Normals = [.. Enumerable.Repeat(-Vector3.UnitZ, 4)],
            Uv = [new(0, 0), new(0, 3), new(3, 3), new(3, 0)], Uv2 = [new(0.1f, 0.2f), new(0.1f, 1), new(0.7f, 1), new(0.7f, 0.2f)],
            Parts = [[0, 1, 2, 0, 2, 3]],
        };
        // These are the tangents that anyone can work out from the corners, so the writer leaves
        // them out. The arm's are made up by hand and have to be stored.
        sign.RecalculateTangents();
        sign.Changed();
        var paint = new Material("Standard") { Texture = Checks("paint", linear: false) };
        ModelFile.Write(file, new Model { Parts = [new() { Name = "sign", Mesh = sign, Materials = [paint] }] });

        var root = SharpGLTF.Schema2.ModelRoot.Load(file, new SharpGLTF.Schema2.ReadSettings
        {
            Validation = SharpGLTF.Validation.ValidationMode.Strict,
        });
        // Nothing is stored, yet the tangents read below must equal ours exactly: the reader has
        // to work them out in the same way as RecalculateTangents.
        Assert.Null(root.LogicalMeshes[0].Primitives[0].GetVertexAccessor("TANGENT"));
        Assert.True(root.LogicalImages[0].Content.IsPng);

        var read = ModelFile.Read(file).Parts[0];
        Assert.Equal(sign.Tangents, read.Mesh!.Tangents);
        Assert.Equal(sign.Uv, read.Mesh.Uv);
        // The second set may come back off by 2e-5, while the first one, which runs up to 3, must
        // be exact.
        Assert.All(sign.Uv2.Zip(read.Mesh.Uv2), pair => Assert.Equal(0, Vector2.Distance(pair.First, pair.Second), 2e-5f));
        Assert.Equal(paint.Texture!.Pixels, read.Materials[0]!.Texture!.Pixels);
    }

    /// <summary>We keep normals and pulls in few bytes, and equal lists once. Others write each as it suits them.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ShapesAreReadAsWeWriteThemAndAsOthersDo(bool others)
    {
        var ball = Shapes.Sphere.Copy();
        // The two weights, y² and 1 - y², always add up to 1. The bones take turns: corner 0 has 0
        // and 1, corner 1 has 1 and 0. A mix-up of bones and weights is therefore noticed.
        ball.Weights = [.. ball.Normals.Select(static (normal, i) => new BoneWeight(i % 2, 1 - i % 2, 0, 0,
            new Vector4(normal.Y * normal.Y, 1 - normal.Y * normal.Y, 0, 0)))];
        ball.BindPoses = [Matrix4x4.Identity, Matrix4x4.Identity];
        ball.Changed();
        var file = Path.Combine(folder, "balls.glb");
        ModelFile.Write(file, new Model
        {
            Parts =
            [
                new() { Name = "red", Mesh = ball, Bones = [0, 1] },
                new() { Name = "blue", Parent = 0, Mesh = ball.Copy(), Bones = [0, 1] },
            ],
        });

        var root = SharpGLTF.Schema2.ModelRoot.Load(file, SharpGLTF.Validation.ValidationMode.Strict);
        // Normals in fewer bytes than floats are only allowed with this extension, and readers
        // that don't know it must be told to refuse the file.
        Assert.Contains("KHR_mesh_quantization", root.ExtensionsRequired);
        // The two meshes are separate objects with equal content. In the file they must share each
        // list, not merely hold equal ones.
        Assert.All(root.LogicalMeshes[0].Primitives[0].VertexAccessors,
            list => Assert.Same(list.Value, root.LogicalMeshes[1].Primitives[0].GetVertexAccessor(list.Key)));
        if (others)
        {
            // Turns the compact lists into plain floats, as another program might store them, and
            // saves over the same file. The checks after it then hold for both forms.
            foreach (var piece in root.LogicalMeshes.SelectMany(static mesh => mesh.Primitives))
            {
                Floats(piece, "NORMAL", AttributeFormat.Float3, piece.GetVertexAccessor("NORMAL").AsVector3Array().ToArray());
                Floats(piece, "WEIGHTS_0", AttributeFormat.Float4, piece.GetVertexAccessor("WEIGHTS_0").AsVector4Array().ToArray());
            }
            root.SaveGLB(file);
        }

        foreach (var part in ModelFile.Read(file).Parts)
        {
            Assert.Equal(ball.Positions, part.Mesh!.Positions);
            // Small tolerances, because the compact form rounds normals and weights. Positions are
            // not rounded and must match exactly.
            Assert.All(ball.Normals.Zip(part.Mesh.Normals), pair => Assert.Equal(0, Vector3.Distance(pair.First, pair.Second), 1e-4f));
            Assert.All(ball.Weights.Zip(part.Mesh.Weights), static pair =>
            {
                // Blanks out the weights on both sides, so that this compares the bone numbers
                // exactly and leaves the weights to the next line.
                Assert.Equal(pair.First with { Weights = default }, pair.Second with { Weights = default });
                Assert.Equal(0, Vector4.Distance(pair.First.Weights, pair.Second.Weights), 1e-4f);
            });
        }

        // Puts the values into a new buffer and list and hangs that on the piece under the same
        // name. The parent of a piece is its mesh, and the parent of that is the whole file, where
        // buffers and lists are made.
        void Floats<T>(SharpGLTF.Schema2.MeshPrimitive piece, string name, AttributeFormat format, T[] values) where T : unmanaged
        {
            var list = piece.LogicalParent.LogicalParent.CreateAccessor();
            list.SetVertexData(piece.LogicalParent.LogicalParent.UseBufferView(MemoryMarshal.AsBytes(values.AsSpan()).ToArray()), 0,
                values.Length, format);
            piece.SetVertexAccessor(name, list);
        }
    }

    [Fact]
    public void WhatWasEditedStays()
    {
        var file = Path.Combine(folder, "arm.glb");
        ModelFile.Write(file, Arm());
        var mesh = ModelFile.Read(file, stays: true).Parts[2].Mesh!;
        mesh.LetGo();
        // Asking for the positions brings them back from the file, and the edit is made in that
        // copy. Changed() has to follow it: after that, letting go must not throw the edit away
        // and fall back on the file.
        mesh.Positions[1] = new(7, 8, 9);
        mesh.Changed();
        mesh.LetGo();
        // The moved corner lies beyond all others on each axis, so the upper end of the bounds
        // must be that corner itself.
        Assert.Equal((new Vector3(7, 8, 9), new Vector3(7, 8, 9)), (mesh.Positions[1], mesh.Bounds.Max));
    }

    [Fact]
    public void MaterialsKeepTheirShaderValuesAndPictures()
    {
        var file = Path.Combine(folder, "arm.glb");
        var arm = Arm();
        // one picture lies in a file of its own and must not be copied
        TextureFile.Write(Path.Combine(folder, "cloth", "weave one.png"), arm.Parts[2].Materials[0]!.Texture!);
        // Comes after the picture was written, because only then does the texture have a file that
        // the model can point to. The space in its name has to survive the way there and back.
        ModelFile.Write(file, arm);
        var read = ModelFile.Read(file);

        var was = arm.Parts[2].Materials[0]!;
        var now = read.Parts[2].Materials[0]!;
        Assert.Equal(("Standard", Blend.CutOut, true), (now.Shader, now.Blend, now.TwoSided));
        Assert.Equal("Lorvex/Taped", read.Parts[2].Materials[2]!.Shader);
        Assert.Null(read.Parts[2].Materials[1]);
        // Goes through all the shader's values by name, so that those unknown to glTF are checked
        // as well.
        foreach (var (name, value) in was.Values)
            Assert.True(Vector4.Distance(value, now.Get(name)) < 1e-5f, $"{name} was {value}, is {now.Get(name)}");
        foreach (var (name, texture) in was.Textures)
        {
            Assert.True(now.GetTexture(name), name);
            Assert.Equal(texture!.Pixels, now.GetTexture(name)!.Pixels);
            Assert.Equal(texture.Linear, now.GetTexture(name)!.Linear);
        }
        Assert.Equal(Path.Combine(folder, "cloth", "weave one.png"), now.Texture!.File);

        // without that picture the model still loads
        var lonely = Path.Combine(Directory.CreateDirectory(Path.Combine(folder, "elsewhere")).FullName, "arm.glb");
        // The way to the picture is seen from the model's own folder, so moving the model alone
        // breaks it. A texture called "missing" then takes its place and nothing is thrown.
        File.Move(file, lonely);
        Assert.Equal("missing", ModelFile.Read(lonely).Parts[2].Materials[0]!.Texture!.Name);
    }

    [Fact]
    public void AmongTheResourcesPicturesOfAnyEndingAreFoundAndMissingOnesAreSeenToBe()
    {
        var file = OwnResource("arm.glb");
        var arm = Arm();
        var cloth = arm.Parts[2].Materials[0]!;
        TextureFile.Write(OwnResource("weave.jpeg"), cloth.Texture!);
        TextureFile.Write(OwnResource("bumps.png"), cloth.GetTexture("_BumpMap")!);
        ModelFile.Write(file, arm);
        // Deleted only after the model was written, so the model still points to a picture that is
        // no longer there. The one ending in .jpeg stays and must be found by its name.
        File.Delete(OwnResource("bumps.png"));
        var read = ModelFile.Read(file).Parts[2].Materials[0]!;
        Assert.Equal(("weave", "missing"), (read.Texture?.Name, read.GetTexture("_BumpMap")?.Name));
    }

    [Fact]
    public void TemplatesOfParticlesComeBackWithTheirChildren()
    {
        var file = Path.Combine(folder, "blast.glb");
        var smoke = new Material("Particle") { Name = "smoke" };
        // The same object is used twice below: as a trail of the fire and as the particles of the
        // second part. After reading, both must again be one object.
        var spark = new Particles { Rate = 3, Look = ParticleLook.Mesh, Mesh = Shapes.Cube, Materials = [null] };
        var fire = new Particles
        {
            Life = (2, 3), Bursts = [new(0.5f, (3, 9), 2, 0.25f)], OtherColor = new Color(0.25f, 0.5f, 0.75f), Drift = new(1, 2, 3),
            Shape = EmitShape.Circle, Loops = false, Most = 77,
            SizeOverLife = new((0, 1), (1, 3)), ColorOverLife = new((0, Color.White), (0.5f, Color.Clear)),
            Trailing = [spark], Material = smoke,
        };
        ModelFile.Write(file,
            new Model { Parts = [new() { Name = "fire", Particles = fire }, new() { Name = "sparks", Parent = 0, Particles = spark }] });

        var node = ModelFile.Read(file).Spawn(active: false);
        var now = node.Get<Particles>()!;
        var child = node.Find("sparks")!.Get<Particles>()!;
        Assert.Equal((fire.Life, fire.OtherColor, fire.Drift, fire.Shape, fire.Loops, fire.Most),
            (now.Life, now.OtherColor, now.Drift, now.Shape, now.Loops, now.Most));
        Assert.Equal(fire.Bursts, now.Bursts);
        // Size goes from 1 to 3 over the whole life, so it is 2 halfway. The color fades from
        // white to clear by 0.5, so at 0.25 half the alpha is left.
        Assert.Equal(2, now.SizeOverLife![0.5f]);
        Assert.Equal(0.5f, now.ColorOverLife![0.25f].A);
        Assert.Equal(("Particle", "smoke"), (now.Material!.Shader, now.Material.Name));
        // The trail is the component on the child node, not a second one made from the same
        // settings.
        Assert.Same(child, now.Trailing.Single());
        Assert.Equal((3, ParticleLook.Mesh, Shapes.Cube.Positions.Length), (child.Rate, child.Look, child.Mesh!.Positions.Length));

        // a copy is tuned by itself, and has children of its own
        var copy = node.Copy().Get<Particles>()!;
        // Changes a burst in the copy only. If both shared their bursts, the first would now start
        // at 9 as well.
        copy.Bursts[0].At = 9;
        Assert.Equal(0.5f, now.Bursts[0].At);
        Assert.NotSame(child, copy.Trailing.Single());
    }

    [Fact]
    public void SolidsStopRays()
    {
        // Lays the capsule along x, where it reaches from -3 to 3 at a height of 5 and is half a
        // unit thick to each side.
        var turned = Rotations.Euler(0, 0, 90);
        var wall = new Model
        {
            Parts =
            [
                new() { Name = "wall", Position = new(0, 0, 10),
                    Solids = [new(Model.SolidShape.Box, new(0, 1, 0), Quaternion.Identity, new(4, 2, 1)),
                        new(Model.SolidShape.Capsule, new(0, 5, 0), turned, new(1, 6, 0))] },
            ],
        };
        var file = Path.Combine(folder, "wall.glb");
        ModelFile.Write(file, wall);
        ModelFile.Read(file).Spawn();
        // The box is 1 deep around z = 10, so its front lies at 9.5, and 1.9 is just inside its
        // half width of 2.
        Assert.Equal(9.5f, Distance(new(1.9f, 1, 0)), 1e-3f);
        // the capsule lies on its side
        Assert.Equal(9.5f, Distance(new(2.4f, 5, 0)), 1e-3f);
        // Above both solids: the box ends at 2 and the lying capsule at 5.5. One standing upright
        // would reach 8 and stop this ray.
        Assert.Equal(-1, Distance(new(0, 7, 0)));

        // -1 stands for no hit within 50 units.
        static float Distance(Vector3 from) => Physics.Ray(from, Vector3.UnitZ, 50, out var hit) ? hit.Distance : -1;
    }

    /// <summary>
    /// glTF's own rules: right-handed, front faces counter-clockwise, so normals and winding must agree there as they do here.
    /// </summary>
    [Fact]
    public void ArtistsSeeTheRightSide()
    {
        var file = Path.Combine(folder, "a.glb");
        var mesh = new Mesh { Positions = [new(1, 0, 0), new(2, 1, 0), new(2, 0, 0)],
            Normals = [-Vector3.UnitZ, -Vector3.UnitZ, -Vector3.UnitZ], Parts = [[0, 1, 2]] };
        // Makes sure that the triangle is right on our side first. The edges (1, 1, 0) and (1, 0,
        // 0) have the cross product (0, 0, -1), which points the same way as the normals.
        Assert.True(Vector3.Dot(Vector3.Cross(mesh.Positions[1] - mesh.Positions[0], mesh.Positions[2] - mesh.Positions[0]),
            mesh.Normals[0]) > 0);
        ModelFile.Write(file, new Model { Parts = [new() { Mesh = mesh }] });

        var seen = SharpGLTF.Schema2.ModelRoot.Load(file);
        var piece = seen.LogicalMeshes[0].Primitives[0];
        var (points, (a, b, c)) = (piece.GetVertexAccessor("POSITION").AsVector3Array(), piece.GetTriangleIndices().Single());
        // what stands at our right when we look along z stands at -x there: the same side of the model's own left and right
        Assert.All(points, point => Assert.True(point.X < 0));
        // Mirroring x turns the winding of a triangle around but leaves a normal along z alone.
        // The writer therefore has to swap corners too, or this product would be negative.
        Assert.True(Vector3.Dot(Vector3.Cross(points[b] - points[a], points[c] - points[a]), piece.GetVertexAccessor("NORMAL")
            .AsVector3Array()[0]) > 0);
    }

    [Theory]
    [InlineData(false), InlineData(true)]
    public void ClipsOfOtherProgramsPlay(bool notes)
    {
        var root = SharpGLTF.Schema2.ModelRoot.CreateModel();
        var swelling = root.UseScene(0).CreateNode("swelling");
        var rising = root.UseScene(0).CreateNode("rising");
        var animation = root.CreateAnimation("move");
        // Extra data of any shape may hang on an animation, and a reader that looks there for its
        // own notes must cope with someone else's.
        if (notes) animation.Extras = new System.Text.Json.Nodes.JsonObject { ["author"] = "someone" };
        // Our tracks hold only turns and moves. The swelling must not keep the other node's
        // movement from being read.
        animation.CreateScaleChannel(swelling, new Dictionary<float, Vector3> { [0] = Vector3.One, [1] = Vector3.One * 2 });
        animation.CreateTranslationChannel(rising, new Dictionary<float, Vector3> { [0] = default, [1] = Vector3.UnitY });
        root.SaveGLB(Path.Combine(folder, "move.glb"));

        var clip = ModelFile.ReadClip(Path.Combine(folder, "move.glb"))!;
        // Halfway between 0 and 1 along y, which mirroring x doesn't touch.
        Assert.Equal(0.5f, clip.Find("rising")!.Position(clip.At(0.5)).Y, 1e-3f);
    }

    /// <summary>
    /// An empty file, one that ends 20 bytes into its JSON, after the 12 bytes of file header and 8
    /// of chunk header, and one cut off much later. The whole file must be longer than the largest
    /// length here, or taking the slice would throw.
    /// </summary>
    [Theory]
    [InlineData(0)]
    [InlineData(40)]
    [InlineData(2000)]
    public void ABrokenFileIsMissing(int length)
    {
        var file = OwnResource("broken.glb");
        ModelFile.Write(file, Arm());
        File.WriteAllBytes(file, File.ReadAllBytes(file)[..length]);
        // Loading by name as a resource gives null for a file that can't be read, where
        // ModelFile.Read may throw, as in the next test.
        Assert.Null(Resources.Get<Model>("broken"));
    }

    [Fact]
    public void NodesInACircleAreABrokenFile()
    {
        var file = Path.Combine(folder, "circle.gltf");
        // The second node is its own child. A reader that simply followed the children would never
        // come to an end, so it has to notice the circle and report the file as invalid.
        File.WriteAllText(file,
            """{"asset":{"version":"2.0"},"scenes":[{"nodes":[0]}],"nodes":[{"children":[1]},{"name":"wheel","children":[1]}]}""");
        Assert.Throws<InvalidDataException>(() => ModelFile.Read(file));
    }
}
