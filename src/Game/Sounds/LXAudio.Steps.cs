namespace Lorvex;

/// <summary>Boots, and what else soldiers bring down on the ground.</summary>
public sealed partial class LXAudio
{
    static readonly SoundKind
        grass = new(Steps) { Clips = "Steps/grass_", Far = 30, Pitch = (0.9f, 1.08f) },
        gravel = grass with { Clips = "Steps/gravel_" },
        wood = grass with { Clips = "Steps/wood_" },
        concrete = grass with { Clips = "Steps/boots_" },
        metal = grass with { Clips = "Steps/metal_" },
        tile = grass with { Clips = "Steps/tile_" },
        water = grass with { Clips = "Steps/water_" },
        mud = water with { Far = 18, Pitch = (0.72f, 0.86f) };

    /// <summary>What a boot meets, and how much mud sucks at it in the open.</summary>
    static (SoundKind Ground, float Mud) Ground(LXVfx.Surface surface) => surface switch
    {
        LXVfx.Surface.Wood => (wood, 0),
        LXVfx.Surface.Rock => (gravel, 0),
        LXVfx.Surface.Concrete => (concrete, 0),
        LXVfx.Surface.Metal => (metal, 0),
        LXVfx.Surface.Glass => (tile, 0),
        LXVfx.Surface.Water => (water, 0),
        LXVfx.Surface.Mud => (grass, 0.55f),
        LXVfx.Surface.Dirt => (grass, 0.3f),
        _ => (grass, 0),
    };

    /// <summary>One step at a point; runners are loud, who crouches is quiet.</summary>
    public static void Footstep(Vector3 at, float speed, float crouch)
    {
        if (Instance == null || Vector3.Distance(Ear, at) >= grass.Far) return;
        var met = Physics.Ray(at + new Vector3(0, 0.4f, 0), -Vector3.UnitY, 1.1f, out var floor, LXLayers.Ground);
        var surface = met ? LXVfx.SurfaceOf(floor) : LXVfx.Surface.Dirt;
        var (ground, muddy) = Ground(surface);
        // whatever a floor is called, nobody walks on grass in a room
        if (LXIndoor.At(at))
        {
            if (ground != metal && ground != water) ground = surface == LXVfx.Surface.Concrete ? concrete : wood;
            muddy = 0;
        }

        var level = (1 - 0.55f * Math.Clamp(crouch, 0, 1)) * (0.35f + 0.4f * Math.Clamp((speed - 0.8f) / 3.2f, 0, 1));
        Play(ground, at, level);
        Play(mud, at, level * muddy);
    }
}
