/*
 * Sounds a hatch on heavy kinds, a door on others, where the given seat is now.
 */
namespace Lorvex;

public sealed partial class LXCar
{
    static readonly SoundKind door = new(LXAudio.Battle, 0.7f) { Clips = "Vehicles/door_", Far = 45, Pitch = (0.94f, 1.06f) },
        hatch = door with { Clips = "Vehicles/hatch_" };

    void PlayDoor(int seat) => LXAudio.Play(Kind.Heavy ? hatch : door, SeatWorld(seat));
}
