/*
 * Turns animation clips made for a foreign skeleton into evenly spaced tables of part turns, hip
 * places and foot data, in our own measure. The constructor lays the skeleton out at rest once and
 * derives the facing, the scale and one calibration per part from it. Bake only reads these, which
 * lets Load bake many clips in parallel from one instance. For each clip it lays out every frame,
 * takes the travel out, finds when the feet stand, and closes the loop last.
 */
using Moves = Lorvex.Platform.Clip;

namespace Lorvex;

public static partial class LXMoveLib
{
    /// <summary>Plays clips on their skeleton, as plain numbers, and writes down what our parts do meanwhile.</summary>
    sealed class Baking
    {
        /// <summary>The bone that each part follows, and the one at its far end.</summary>
        static readonly (string Bone, string Next)[] followed =
        [
            ("Hips", "Spine"), ("Spine2", "Neck"), ("Head", "HeadTop_End"), ("LeftArm", "LeftForeArm"), ("RightArm", "RightForeArm"),
            ("LeftForeArm", "LeftHand"), ("RightForeArm", "RightHand"), ("LeftHand", "LeftHandMiddle1"), ("RightHand", "RightHandMiddle1"),
            ("LeftUpLeg", "LeftLeg"), ("RightUpLeg", "RightLeg"), ("LeftLeg", "LeftFoot"), ("RightLeg", "RightFoot"),
            ("LeftFoot", "LeftToeBase"), ("RightFoot", "RightToeBase"),
        ];

        readonly Model model;
        readonly int[] bones = new int[Bones];

        /// <summary>Turns the skeleton so that it looks ahead.</summary>
        readonly Quaternion facing;

        /// <summary>From each bone's own idea of its rest to ours.</summary>
        readonly Quaternion[] calibration = new Quaternion[Bones];

        /// <summary>
        /// Height of the ankles at rest after scaling, the mean of both feet; Bake shifts every
        /// ankle by its difference from LXBodyPlan.Ankle.
        /// </summary>
        readonly float restingAnkles;

        /// <summary>
        /// Skeleton units to metres, chosen so that the resting hip joints come to LXBodyPlan.Hip:
        /// joints 92 units up give 0.01.
        /// </summary>
        public readonly float Scale;

        sealed class Pose(int count)
        {
            /// <summary>
            /// Both arrays are relative to the skeleton's root and indexed like model.Parts, not
            /// like our fifteen parts; go through bones to get from one to the other.
            /// </summary>
            public readonly Vector3[] Positions = new Vector3[count];
            public readonly Quaternion[] Rotations = new Quaternion[count];
        }

        public Baking(Model model)
        {
            this.model = model;
            for (var part = 0; part < Bones; part++) bones[part] = Find(followed[part].Bone);
            var rest = new Pose(model.Parts.Count);
            Lay(rest, null, [], default);

            // From the left hip joint to the right one; crossed with up it gives the way the
            // skeleton looks, whatever way it was modelled.
            var right = (rest.Positions[bones[Thigh + 1]] - rest.Positions[bones[Thigh]]).Flat.Normalised;
            facing = Rotations.Look(Vector3.Cross(right, Vector3.UnitY)).Inverted;
            Scale = LXBodyPlan.Hip / MathF.Max(Joints(rest).Y, 0.05f);
            restingAnkles = (rest.Positions[bones[Foot]].Y + rest.Positions[bones[Foot + 1]].Y) / 2 * Scale;
            for (var part = 0; part < Bones; part++)
            {
                var segment = facing * (rest.Positions[Find(followed[part].Next)] - rest.Positions[bones[part]]).Normalised;
                // At rest this leaves just the swing from our segment to the skeleton's: if its
                // arms are stretched out sideways, our hanging arm gets turned out sideways too.
                calibration[part] = (Rotations.FromTo(segment, OurSegment(part)) * facing * rest.Rotations[bones[part]]).Inverted;
            }
            // from what he stands on: his toes are the thickness of a sole above it
            var ground = MathF.Min(MathF.Min(rest.Positions[Find("LeftToeBase")].Y, rest.Positions[Find("RightToeBase")].Y) - 0.02f, 0.05f);
            Log.Info($"[LX] déplacement animé : squelette calé (échelle {Scale:0.000}, hanches {Joints(rest).Y - ground:0.00})");
        }

        int Find(string name)
        {
            // Accepts the bare name or one behind a prefix ending in a colon. A missing bone
            // throws, which Load catches, so no moves become ready at all.
            var place = model.Parts.FindIndex(part => part.Name == name || part.Name.EndsWith(":" + name));
            return place >= 0 ? place : throw new InvalidOperationException($"os {name} introuvable");
        }

        /// <summary>The middle between the hip joints.</summary>
        Vector3 Joints(Pose pose) => (pose.Positions[bones[Thigh]] + pose.Positions[bones[Thigh + 1]]) / 2;

        /// <summary>Where every bone is at a moment of a clip; without one, at rest.</summary>
        void Lay(Pose pose, Moves? clip, int[] tracks, in Moves.Moment at)
        {
            // One pass is enough only because a parent comes before its children in model.Parts:
            // its entry in the pose must already be this frame's.
            for (var i = 0; i < model.Parts.Count; i++)
            {
                var part = model.Parts[i];
                var (position, rotation) = (part.Position, part.Rotation);
                if (clip != null && tracks[i] >= 0)
                {
                    var track = clip.Tracks[tracks[i]];
                    if (track.Positions.Length > 0) position = track.Position(at);
                    if (track.Rotations.Length > 0) rotation = track.Rotation(at);
                }
                // The root is pinned to the origin unturned, so whatever a clip does to the root
                // itself is dropped.
                if (part.Parent < 0) (position, rotation) = (Vector3.Zero, Quaternion.Identity);
                else (position, rotation) = (pose.Positions[part.Parent] + pose.Rotations[part.Parent] * position,
                    pose.Rotations[part.Parent] * rotation);
                pose.Positions[i] = position;
                pose.Rotations[i] = rotation;
            }
        }

        /// <summary>None when there is no such clip, or when it moves nothing.</summary>
        public Clip? Bake(string name)
        {
            if (Resources.Get<Moves>("Lorvex/Move/" + name) is not { } moves) return null;
            // For each bone of the model its track in the clip, or -1, in which case Lay keeps the
            // bone at rest.
            int[] tracks = [.. model.Parts.Select(part => Array.FindIndex(moves.Tracks, track => track.Bone == part.Name))];
            var middle = moves.At(0.37f * moves.Length);
            // Compares one moment inside the clip with the rest pose, summed over our bones.
            // Tracks whose names match none of them add 0, so such a clip is refused here instead
            // of baking a stiff figure.
            if (bones.Sum(bone => tracks[bone] >= 0 && moves.Tracks[tracks[bone]] is { Rotations.Length: > 0 } track
                ? Rotations.Angle(track.Rotation(middle), model.Parts[bone].Rotation) : 0) < 1)
            {
                Log.Warn($"[LX] déplacement animé : {name} ne bouge pas le squelette");
                return null;
            }

            var length = MathF.Max(moves.Length, 0.1f);
            // Thirty steps a second plus the closing frame: 1 s gives 31. Beyond 400 frames the
            // steps grow longer instead.
            var frames = Math.Clamp((int)MathF.Round(length * 30) + 1, 2, 400);
            var clip = new Clip
            {
                Name = name, Length = length, Frames = frames,
                Rot = new Quaternion[frames * Bones], Hip = new Vector3[frames], Treads = [new(frames), new(frames)],
            };
            var pose = new Pose(model.Parts.Count);
            var lowest = float.MaxValue;
            for (var frame = 0; frame < frames; frame++)
            {
                // the very end is the beginning
                var time = frame == frames - 1 ? length - 0.002f : length * frame / (frames - 1);
                Lay(pose, moves, tracks, moves.At(time));
                for (var part = 0; part < Bones; part++)
                    clip.Rot[frame * Bones + part] = Quaternion.Normalize(facing * pose.Rotations[bones[part]] * calibration[part]);
                clip.Hip[frame] = facing * Joints(pose) * Scale;
                for (var side = 0; side < 2; side++)
                {
                    // If the resting ankles are at 0.13, every ankle goes down by 0.03, so a foot
                    // standing as at rest has its ankle at 0.10.
                    var ankle = facing * pose.Positions[bones[Foot + side]] * Scale - new Vector3(0, restingAnkles - LXBodyPlan.Ankle, 0);
                    clip.Treads[side].Note(frame, ankle, clip.Rot[frame * Bones + Foot + side]);
                    if (side == 0 && ankle.Y < lowest)
                    {
                        lowest = ankle.Y;
                        clip.Offset = frame / (frames - 1f);
                    }
                }
            }
            // Must come before Finish, which needs the speed and feet that are already relative to
            // the moving middle.
            StayInPlace(clip);
            if (name.EndsWith("_forward")) Log.Info($"[LX] déplacement animé : {name} avance {clip.Speed:0.00} m/s retirée des hanches");
            foreach (var tread in clip.Treads) tread.Finish(clip);
            if (frames > 8) CloseLoop(clip);
            return clip;
        }

        /// <summary>The way gone becomes the clip's speed; what is left sways around the middle.</summary>
        static void StayInPlace(Clip clip)
        {
            // Only first and last frame count: hips that get 1.5 m ahead in 1 s give 1.5 m/s.
            // Height is left out and stays in Hip.
            clip.Velocity = (clip.Hip[^1] - clip.Hip[0]).Flat / clip.Length;
            var middle = Vector3.Zero;
            for (var frame = 0; frame < clip.Frames; frame++) middle += (clip.Hip[frame] - Gone(frame)).Flat / clip.Frames;
            for (var frame = 0; frame < clip.Frames; frame++)
            {
                clip.Hip[frame] -= Gone(frame) + middle;
                // The feet get the same shift as the hips, so a planted foot now slides backwards
                // under the body at the clip's speed.
                foreach (var tread in clip.Treads) tread.Places[frame] -= Gone(frame) + middle;
            }

            // Grows evenly from nothing at frame 0 to the whole way at the last: at 1.5 m/s over 1
            // s, frame 15 of 31 has gone 0.75 m.
            Vector3 Gone(int frame) => clip.Velocity * (clip.Length * frame / (clip.Frames - 1));
        }

        /// <summary>The last frames run into the first one.</summary>
        static void CloseLoop(Clip clip)
        {
            var last = clip.Frames - 1;
            // A sixth of the clip, at least three frames: of 31 frames, the last 5 are bent.
            var count = Math.Max(3, clip.Frames / 6);
            var hip = clip.Hip[0] - clip.Hip[last];
            Span<Quaternion> gap = stackalloc Quaternion[Bones];
            // The turn that takes the last frame's part onto the first frame's.
            for (var part = 0; part < Bones; part++) gap[part] = clip.Rot[part] * clip.Rot[last * Bones + part].Inverted;
            for (var frame = clip.Frames - count; frame < clip.Frames; frame++)
            {
                // Reaches the full gap at the last frame, which then equals frame 0; without that
                // the body would jump whenever the phase wraps.
                var share = Smooth.Step((frame - (clip.Frames - count) + 1f) / count);
                for (var part = 0; part < Bones; part++)
                {
                    ref var turn = ref clip.Rot[frame * Bones + part];
                    turn = Quaternion.Normalize(Rotations.Slerp(Quaternion.Identity, gap[part], share) * turn);
                }
                clip.Hip[frame] += hip * share;
            }
        }
    }
}
