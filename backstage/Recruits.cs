namespace Lorvex.Backstage;

/// <summary>Clips of the move library for models without a soldier in them.</summary>
static class Recruits
{
    /// <summary>A clip of the move library, for the soldier's own bones. On the spot: without the way that the hips go.</summary>
    public static Clip Move(string name, bool onTheSpot = false)
    {
        var clip = Resources.Get<Clip>("Lorvex/Move/" + name) ?? throw new FileNotFoundException("make the resources first", name);
        return new Clip { Name = name, Length = clip.Length, FrameRate = clip.FrameRate, Loops = clip.Loops,
            Tracks = [.. clip.Tracks.Select(Own)] };

        Clip.Track Own(Clip.Track track)
        {
            var positions = track.Positions;
            if (onTheSpot && positions.Length > 1)
            {
                var step = (positions[^1] - positions[0]).Flat / (positions.Length - 1);
                positions = [.. positions.Select((place, i) => place - step * i)];
            }
            return new Clip.Track(track.Bone[(track.Bone.IndexOf(':') + 1)..], track.Rotations, positions);
        }
    }
}
