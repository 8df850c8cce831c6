namespace Lorvex.Platform;

/// <summary>
/// Changes the finished picture of the camera on its node. Several run by their <see cref="OrderAttribute"/>, then by age.
/// </summary>
public abstract class CameraEffect : Component
{
    /// <summary>Draws the one picture into the other, usually with <see cref="Renderer.Copy"/>.</summary>
    protected internal abstract void Apply(Picture from, Picture to);
}
