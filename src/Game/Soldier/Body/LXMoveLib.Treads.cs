namespace Lorvex;

public static partial class LXMoveLib
{
    /// <summary>What a clip does with one foot. Gaits of any kind can be mixed, because each says when its foot stands.</summary>
    public sealed class Tread(int frames)
    {
        /// <summary>
        /// Where the ankle would be above with the sole laid flat, seen from below the hips; Y is the height of the sole.
        /// </summary>
        public readonly Vector3[] Places = new Vector3[frames];

        /// <summary>Degrees: where the toes point, and how far the heel (positive) or the toes are up.</summary>
        public readonly Vector2[] Turns = new Vector2[frames];

        /// <summary>Phase at which it comes to the ground, and the share of the clip that it stays there.</summary>
        public float Land, Stand = 1;

        /// <summary>Where it is in the middle of that.</summary>
        public Vector3 Middle;

        /// <summary>The shoe tips over its heel or over the joint of its toes, and that point stays where it is.</summary>
        public static Vector3 Pivot(float roll) => roll > 0 ? LXBodyPlan.ToesFromAnkle : LXBodyPlan.HeelFromAnkle;

        public (Vector3 Place, Vector2 Turn) Sample(in (int From, int To, float Between) at) =>
            (Vector3.Lerp(Places[at.From], Places[at.To], at.Between), Vector2.Lerp(Turns[at.From], Turns[at.To], at.Between));

        internal void Note(int frame, Vector3 ankle, Quaternion foot)
        {
            var roll = foot.Forward.Pitch;
            var turn = foot.Forward.Heading;
            var pivot = Pivot(roll);
            Places[frame] = ankle + foot * pivot - Rotations.Euler(0, turn, 0) * pivot - new Vector3(0, LXBodyPlan.Ankle, 0);
            Turns[frame] = new Vector2(turn, roll);
        }

        /// <summary>Finds out when the foot stands: while it is as low as it gets.</summary>
        internal void Finish(Clip clip)
        {
            const float Low = 0.008f;
            var last = Places.Length - 1;
            Middle = Places[0];
            // the last frame is the first one again
            var lowest = Places.Take(last).Min(place => place.Y);
            if (clip.Speed < 0.3f || Places.Take(last).All(place => place.Y < lowest + Low)) return;

            var first = 0;
            while (Places[first].Y < lowest + Low || Places[(first + 1) % last].Y >= lowest + Low) first++;
            Land = Crossing(first);
            var count = 1;
            while (Places[(first + count + 1) % last].Y < lowest + Low) count++;
            Stand = (Crossing(first + count) - Land) / last;
            Middle = Vector3.Zero;
            for (var frame = first + 1; frame <= first + count; frame++)
                Middle += (Places[frame % last] + clip.Velocity * ((frame - Land) / last - Stand / 2) * clip.Length) / count;
            Land /= last;

            // between two frames
            float Crossing(int frame)
            {
                var (from, to) = (Places[frame % last].Y - lowest - Low, Places[(frame + 1) % last].Y - lowest - Low);
                return frame + from / (from - to);
            }
        }
    }
}
