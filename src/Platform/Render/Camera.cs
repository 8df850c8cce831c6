namespace Lorvex.Platform;

public enum CameraClear { Sky, Color, Depth, Nothing }

/// <summary>An eye on its node, looking along z. Complete in itself: culling and detail are worked out for each.</summary>
public sealed partial class Camera : Component
{
    /// <summary>Lower ones draw first.</summary>
    public float Depth;

    /// <summary>A bit for each layer that it sees.</summary>
    public uint Layers = uint.MaxValue;

    public CameraClear Clear = CameraClear.Sky;
    public Color Background = Color.Black;

    /// <summary>Vertical, in degrees.</summary>
    public float FieldOfView = 60;

    public bool Orthographic;

    /// <summary>Half the height of what an orthographic camera sees, in metres.</summary>
    public float OrthographicSize = 5;

    public float Near = 0.05f;
    public float Far = 2600;

    /// <summary>None: the screen.</summary>
    public Picture? Target;

    /// <summary>Its own light and air; none: the scene's.</summary>
    public Surroundings? Surroundings;

    internal readonly View View = new();

    internal float Zoom => Orthographic ? 1 : 1 / (2 * MathF.Tan(FieldOfView * Angles.ToRadians / 2));

    /// <summary>Draws now, wherever the frame stands.</summary>
    public void Draw(Picture into)
    {
        if (!Engine.Headless) Renderer.DrawNow(this, into);
    }
}
