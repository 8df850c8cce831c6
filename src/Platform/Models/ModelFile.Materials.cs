/*
 * Carries materials and their textures into glTF and back. MaterialWriter.Write puts into glTF's
 * channels what fits there and the rest into the extras "values" and "textures";
 * MaterialReader.Read fills a Material from the channels first and lets those extras overwrite it.
 * Both go by the same tables of names and channels, so a changed row changes both directions.
 * Write must have run for the materials before Save, which links or embeds the pictures that Write
 * collected. On the reading side, decoded textures stand in a static table that models read on
 * different threads share.
 */
using System.Collections.Concurrent;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json.Nodes;
using SharpGLTF.Memory;
using SharpGLTF.Validation;
using Gltf = SharpGLTF.Schema2;

namespace Lorvex.Platform;

public static partial class ModelFile
{
    // what glTF can say by itself, so that artists see it and can change it; the rest stands in extras
    static readonly (string Ours, string Channel, string Factor)[] numbers =
    [
        ("_Metallic", "MetallicRoughness", "MetallicFactor"),
        ("_BumpScale", "Normal", "NormalScale"),
        ("_OcclusionStrength", "Occlusion", "OcclusionStrength"),
    ];

    static readonly (string Ours, string Channel)[] colours = [("_Color", "BaseColor"), ("_EmissionColor", "Emissive")];

    /// <summary>
    /// Linear is the least that TextureOf starts from when it reads such a picture; the "linear"
    /// extra of the image itself can still switch it on where the row says false.
    /// </summary>
    static readonly (string Ours, string Channel, bool Linear)[] pictures =
    [
        ("_MainTex", "BaseColor", false), ("_BumpMap", "Normal", true), ("_OcclusionMap", "Occlusion", true),
        ("_EmissionMap", "Emissive", false),
    ];

    /// <param name="brightness">By how much the corners that they colour are written too dark.</param>
    sealed class MaterialWriter(Gltf.ModelRoot root, string folder, float brightness)
    {
        /// <summary>
        /// Materials are looked up here first, so parts that share one Material also share one glTF
        /// material.
        /// </summary>
        readonly Dictionary<Material, Gltf.Material> written = [];
        /// <summary>
        /// Also tells Save whether there are pictures at all; without one, it leaves the library's
        /// way of writing them alone.
        /// </summary>
        readonly Dictionary<Texture, Gltf.Image> images = [];

        public Gltf.Material? Write(Material? material)
        {
            // A piece without a material stays without one; nothing is put in its place.
            if (material == null) return null;
            if (written.TryGetValue(material, out var known)) return known;
            var to = written[material] = root.CreateMaterial(material.Name);
            to.InitializePBRMetallicRoughness("Emissive");
            var values = new JsonObject();
            var textures = new JsonObject();
            to.Extras = new JsonObject { ["shader"] = material.Shader };

            to.DoubleSided = material.TwoSided;
            to.Alpha = material.Blend switch { Blend.CutOut => Gltf.AlphaMode.MASK, Blend.Fade => Gltf.AlphaMode.BLEND,
                _ => Gltf.AlphaMode.OPAQUE };
            if (material.Blend == Blend.CutOut) to.AlphaCutoff = material.GetFloat("_Cutoff", 0.5f);

            to.FindChannel("MetallicRoughness")!.Value.SetFactor("RoughnessFactor", 1 - Math.Clamp(material.GetFloat("_Glossiness"), 0, 1));
            // glTF takes a missing metallic factor as 1, so 0 is set first; a "_Metallic" among
            // the values then replaces it in the loop below.
            to.FindChannel("MetallicRoughness")!.Value.SetFactor("MetallicFactor", 0);
            foreach (var (name, value) in material.Values)
            {
                // Compares all four components with their clamped selves. A "_BumpScale" of 1.5
                // fails here and goes into the extras with its exact value, while one of 0.5
                // becomes the channel's factor.
                var inRange = Vector4.Clamp(value, Vector4.Zero, Vector4.One) == value;
                // The roughness above already holds it. Out of range it is kept in the extras as
                // well: 1.5 gives roughness 0 there, and the reader gets 1.5 back from "values".
                if (name == "_Glossiness" && inRange) continue;
                // AlphaCutoff holds it already. With another blend glTF has no place for it, so it
                // falls through to the extras.
                if (name == "_Cutoff" && material.Blend == Blend.CutOut) continue;
                // An unknown name finds the default row, whose Channel is null, so the pattern
                // doesn't match. The emissive factor has no alpha: an emission colour whose W
                // isn't 1 goes to the extras, where W survives.
                if (colours.FirstOrDefault(row => row.Ours == name) is { Channel: { } channel } && inRange
                    && (name == "_Color" || value.W == 1))
                {
                    var factor = to.FindChannel(channel)!.Value;
                    factor.Color = Color.Of(value).ToLinear();
                    if (name != "_Color" || brightness == 1) continue;
                    // Makes up for corners written too dark, and caps at 1 because glTF allows no
                    // more. With a brightness of 2, a linear red of 0.8 would be 1.6 and becomes
                    // 1. That can't be undone, so the exact colour also goes into the extras,
                    // which win when the file is read.
                    factor.Color = Vector4.Min(factor.Color * new Vector4(brightness, brightness, brightness, 1), Vector4.One);
                    values[name] = Json(value);
                }
                else if (numbers.FirstOrDefault(row => row.Ours == name) is { Channel: { } of } row
                    && inRange) to.FindChannel(of)!.Value.SetFactor(row.Factor, value.X);
                else values[name] = value.Y == 0 && value.Z == 0 && value.W == 0 ? value.X : Json(value);
            }
            foreach (var (name, texture) in material.Textures)
            {
                if (!texture) continue;
                var image = ImageOf(texture);
                // Pictures without a channel are kept by the name of their image, which works
                // because ImageOf gives each image a name of its own.
                if (pictures.FirstOrDefault(row => row.Ours == name) is { Channel: { } channel })
                    to.FindChannel(channel)!.Value.SetTexture(0, root.UseTexture(image, SamplerOf(texture)));
                else textures[name] = image.Name;
            }
            // Set after the loops, and just when there is something in them, so that plain
            // materials carry no empty objects.
            if (values.Count > 0) to.Extras["values"] = values;
            if (textures.Count > 0) to.Extras["textures"] = textures;
            return to;
        }

        Gltf.TextureSampler SamplerOf(Texture texture)
        {
            var wrap = texture.Repeats ? Gltf.TextureWrapMode.REPEAT : Gltf.TextureWrapMode.CLAMP_TO_EDGE;
            return texture.Filter == TextureFilter.Nearest
                ? root.UseTextureSampler(wrap, wrap, Gltf.TextureMipMapFilter.NEAREST, Gltf.TextureInterpolationFilter.NEAREST)
                : root.UseTextureSampler(wrap, wrap, Gltf.TextureMipMapFilter.LINEAR_MIPMAP_LINEAR, Gltf.TextureInterpolationFilter.LINEAR);
        }

        Gltf.Image ImageOf(Texture texture)
        {
            if (images.TryGetValue(texture, out var known)) return known;
            // The reader finds extra textures by image name and takes the first match, so two
            // images must not share one. Three different textures called "wood" become wood, wood'
            // and wood''.
            var name = texture.Name.Length > 0 ? texture.Name : "texture";
            while (root.LogicalImages.Any(image => image.Name == name)) name += "'";
            var to = images[texture] = root.CreateImage(name);
            // A texture with an existing file keeps the path as its source, from which Save makes
            // a link. Others are encoded here and put into a buffer view, whose index TellHeld
            // needs later.
            if (texture.File is { } file && File.Exists(file)) to.Content = new MemoryImage(file);
            else
            {
                // rubbed edges and dirt may lose a little; what leans and what is clear may not
                var bytes = TextureFile.Encode(texture, jpeg: !TextureFile.HoldsNumbers(texture.Name) && TextureFile.IsOpaque(texture),
                    TextureFile.FineQuality);
                to.Content = new MemoryImage(bytes);
                held[to.LogicalIndex] = root.UseBufferView(bytes).LogicalIndex;
            }
            // Written on the image because glTF's own image has no field for it; TextureOf reads
            // it back.
            if (texture.Linear) to.Extras = new JsonObject { ["linear"] = true };
            return to;
        }

        /// <summary>Of each picture that goes into the model's own file, where it lies in its body.</summary>
        readonly Dictionary<int, int> held = [];

        /// <summary>Pictures with a file stay there.</summary>
        public void Save(string file)
        {
            // Every picture gets a link first, since the library can't mix the two ways; those
            // without a file get the placeholder "held", which TellHeld takes out again. Links are
            // relative to folder, so the file has to be saved there for them to hold. For a model
            // in art/models, art/pics/old wood.png becomes ../pics/old%20wood.png.
            var settings = new Gltf.WriteSettings { Validation = ValidationMode.Skip };
            if (images.Count > 0)
            {
                settings.ImageWriting = Gltf.ResourceWriteMode.SatelliteFile;
                settings.ImageWriteCallback = (_, _, image) => image.SourcePath is { } place && File.Exists(place)
                    ? Uri.EscapeDataString(Path.GetRelativePath(folder, place).Replace('\\', '/')).Replace("%2F", "/") : "held";
            }
            using var whole = new MemoryStream();
            root.WriteGLB(whole, settings);
            var condensed = new Condensed(whole.GetBuffer());
            // Must come before Write, which puts the description into the file. The file itself is
            // created after the model has been built in memory, so an error up to there leaves an
            // existing file as it was.
            TellHeld(condensed.Description);
            using var stream = File.Create(file);
            condensed.Write(stream);
        }

        /// <summary>The library keeps either all pictures outside or none: so we say ourselves where the others are.</summary>
        void TellHeld(JsonObject description)
        {
            // The keys and values are the library's own indices, so images and buffer views must
            // still stand in the description in the order that root has them.
            foreach (var (image, place) in held)
            {
                var to = (JsonObject)description["images"]![image]!;
                // A glTF image has either a uri or a bufferView, not both, and with a bufferView
                // it must name its mimeType.
                to.Remove("uri");
                to["bufferView"] = place;
                to["mimeType"] = root.LogicalImages[image].Content.MimeType;
                // no list of corners
                ((JsonObject)description["bufferViews"]![place]!).Remove("target");
            }
        }
    }

    /// <summary>
    /// Made once for each model that is read. Materials are remembered for that model alone,
    /// textures beyond it.
    /// </summary>
    sealed class MaterialReader(Gltf.ModelRoot root, Body body)
    {
        // many models show the same picture
        static readonly ConcurrentDictionary<string, Lazy<Texture?>> shared = new();

        readonly Dictionary<Gltf.Material, Material> read = [];

        public Material? Read(Gltf.Material? from)
        {
            if (from == null) return null;
            if (read.TryGetValue(from, out var known)) return known;
            // Extras that aren't an object, as other programs may write them, count as none.
            var extras = from.Extras as JsonObject;
            var material = read[from] =
                new Material(extras?["shader"]?.GetValue<string>() ?? (from.Unlit ? "Unlit" : "Standard")) { Name = from.Name ?? "" };

            // The base colour is taken even when it is glTF's default; the emission just when the
            // file says something about it, so that the Material isn't given values nobody set.
            foreach (var (ours, name) in colours)
                if (from.FindChannel(name) is { } channel && (name == "BaseColor" || !channel.HasDefaultContent))
                    material.Set(ours, Color.OfLinear(channel.Color));
            foreach (var (ours, name, factor) in numbers)
                if (from.FindChannel(name) is { } channel && (name == "MetallicRoughness" || !channel.HasDefaultContent))
                    material.Set(ours, channel.GetFactor(factor));
            // The reverse of what the writer does: a roughness of 0.3 gives a glossiness of 0.7.
            if (from.FindChannel("MetallicRoughness") is { } surface) material.Set("_Glossiness", 1 - surface.GetFactor("RoughnessFactor"));
            material.TwoSided = from.DoubleSided;
            material.Blend = from.Alpha switch { Gltf.AlphaMode.MASK => Blend.CutOut, Gltf.AlphaMode.BLEND => Blend.Fade,
                _ => Blend.Opaque };
            if (material.Blend == Blend.CutOut) material.Set("_Cutoff", from.AlphaCutoff);
            foreach (var (ours, name, linear) in pictures)
                if (from.FindChannel(name)?.Texture is { } texture)
                    material.Set(ours, TextureOf(texture.PrimaryImage, texture.Sampler, linear));

            // Must come after the channels: here the exact values replace those that were clamped
            // or brightened to fit glTF.
            foreach (var (name, value) in extras?["values"] as JsonObject ?? []) material.Set(name, Vector(value));
            // There is no sampler to go by here, so TextureOf takes these as repeating and smooth.
            foreach (var (name, image) in extras?["textures"] as JsonObject ?? [])
                material.Set(name, TextureOf(root.LogicalImages.FirstOrDefault(one => one.Name == image?.GetValue<string>()), null,
                    linear: false));
            return material;
        }

        Texture? TextureOf(Gltf.Image? image, Gltf.TextureSampler? sampler, bool linear)
        {
            if (image == null || image.Content.IsEmpty) return null;
            linear |= image.Extras?["linear"]?.GetValue<bool>() ?? false;
            // Without a sampler WrapS is null, which counts as repeating, as glTF has it. WrapS
            // alone decides; WrapT isn't asked.
            var repeats = sampler?.WrapS != Gltf.TextureWrapMode.CLAMP_TO_EDGE;
            var filter = sampler?.MagFilter == Gltf.TextureInterpolationFilter.NEAREST ? TextureFilter.Nearest : TextureFilter.Smooth;
            var bytes = image.Content.Content;
            // ReadBeside hands over a picture file's path in place of its content, so bytes that
            // are neither PNG nor JPEG are read as that path.
            var file = image.Content.IsPng || image.Content.IsJpg ? null : Encoding.UTF8.GetString(bytes.Span);
            // the game asks for the same ones by their path
            if (file != null && Resources.PathOf(file) is { } path) return Resources.Need<Texture>(path);

            // Wrapping, filter and linear are settings of the texture itself, so one picture shown
            // in two ways needs two entries. Embedded pictures are known by the hash of their
            // bytes, and so are found again across models.
            var key = $"{file ?? Convert.ToHexString(SHA1.HashData(bytes.Span))} {linear} {repeats} {filter}";
            var held = shared.GetOrAdd(key, Once);
            // A texture may have been destroyed since it was shared. The removal names key and
            // value together, so it can't throw out a fresh one that another thread has put there
            // meanwhile.
            if (held.Value is { Dead: true })
            {
                shared.TryRemove(new(key, held));
                held = shared.GetOrAdd(key, Once);
            }
            if (file == null) held.Value?.Embedded?.StandsIn(body.PictureOf(bytes));
            return held.Value;

            // GetOrAdd may call this on several threads at once, but one Lazy gets into the table,
            // and that one decodes a single time.
            Lazy<Texture?> Once(string _) => new(Decode);

            Texture? Decode()
            {
                try
                {
                    var decoded = file != null ? TextureFile.Read(file) : TextureFile.Read(body.PictureOf(bytes), bytes.Span, linear);
                    decoded.Repeats = repeats;
                    decoded.Filter = filter;
                    if (file == null) decoded.Name = image.Name ?? "";
                    // it belongs to all who show it
                    decoded.Keep();
                    return decoded;
                }
                catch (Exception error) when (error is IOException or InvalidDataException)
                {
                    // a missing picture costs the picture, not the model
                    Log.WarnOnce($"{file ?? image.Name} can't be read: {error.Message}");
                    return StandIns.Texture;
                }
            }
        }
    }
}
