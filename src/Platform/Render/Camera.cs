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
}
