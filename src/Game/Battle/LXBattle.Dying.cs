namespace Lorvex;

/// <summary>The player's soldier falls, and the player with him; then it is dark.</summary>
public sealed partial class LXBattle
{
    /// <summary>Seconds of falling before he is released.</summary>
    const float DyingSeconds = 1.1f;

    double dyingSince = -1;

    /// <summary>The camera's pose as the head sees it.</summary>
    Vector3 deathOffset;

    Quaternion deathTurn;

    internal void SeeDeath()
    {
        var skeleton = Possessed && Possessed!.Body ? Possessed.Body.Body : null;
        if (!skeleton || !view)
        {
            dyingSince = -1;
            Release();
            return;
        }
        var (head, eye) = (skeleton.Head.Node, view.Node);
        if (dyingSince < 0)
        {
            dyingSince = Time.Unscaled;
            (deathOffset, deathTurn) = (head.Rotation.Inverted * (eye.Position - head.Position), head.Rotation.Inverted * eye.Rotation);
        }
        if (Time.Unscaled - dyingSince > DyingSeconds)
        {
            dyingSince = -1;
            Release();
            return;
        }
        var dt = Time.UnscaledDelta;
        shake = Smooth.Toward(shake, 0, 4 * dt);
        if (FirstPerson)
            eye.SetPose(head.Position + head.Rotation * deathOffset,
                Rotations.Slerp(eye.Rotation, head.Rotation * deathTurn, Smooth.Share(12, dt)));
        else eye.Rotation = Rotations.Slerp(eye.Rotation, Rotations.Look(skeleton.Chest.Body.Position - eye.Position), Smooth.Share(3, dt));
    }
}
