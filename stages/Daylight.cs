namespace Lorvex.Stages;

/// <summary>A grey afternoon in March with a low sun on trodden ground, for whatever is to be looked at.</summary>
static class Daylight
{
    public static void Make(float heading = 150, float ground = 400)
    {
        var sun = new Node("sun").Add<Light>();
        (sun.Kind, sun.Shadows, sun.Color, sun.Intensity) = (LightKind.Sun, true, new Color(1, 0.86f, 0.7f), 1.7f);
        sun.Node.Rotation = Rotations.Euler(28, heading - 180 + 70, 0);
        var air = Surroundings.Scene;
        (air.Fog, air.FogDensity, air.FogColor) = (FogKind.Exponential, 0.0035f, new Color(0.66f, 0.67f, 0.67f));
        air.Sky = new Material("Lorvex/Sky");

        var (colors, bumps) = StandIns.Soil(new(0.2f, 0.165f, 0.13f), new(0.38f, 0.32f, 0.25f), 9, 0.66f, 3, straws: 900);
        var floor = new Node("ground").Add<MeshRenderer>();
        floor.Mesh = Shapes.Cube;
        floor.Material = new Material("Standard") { Texture = colors, TextureScale = new Vector2(ground / 3) };
        floor.Material.Set("_BumpMap", bumps);
        floor.Material.Set("_Glossiness", 0.12f);
        floor.Node.Position = new Vector3(0, -0.5f, 0);
        floor.Node.LocalScale = new Vector3(ground, 1, ground);
    }
}
