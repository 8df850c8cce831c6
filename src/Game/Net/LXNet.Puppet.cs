namespace Lorvex;

public static partial class LXNet
{
    /// <summary>One moment of a soldier as the host told it: all parts, then the weapon, in the world.</summary>
    sealed class Sample(int parts)
    {
        /// <summary>The host's clock.</summary>
        public float At;

        public readonly Vector3[] Places = new Vector3[parts + 1];
        public readonly Quaternion[] Turns = new Quaternion[parts + 1];
    }

    /// <summary>
    /// A soldier on a client: whole, but neither thinking nor falling. He is shown as the host told him a moment ago, between
    /// two samples, so that late datagrams aren't seen.
    /// </summary>
    sealed class Puppet
    {
        const int MostSamples = 12;

        /// <summary>Seconds for which he moves on by himself when nothing comes, and how far beyond the last two samples.</summary>
        const float MovesOn = 0.12f, Beyond = 1.6f;

        /// <summary>Degrees that a head may be turned, living and dead.</summary>
        const float NeckLiving = 55, NeckDead = 18;

        public readonly LXBrain Brain;

        /// <summary>Who plays him, -1 for a bot.</summary>
        public readonly int Owner;

        readonly Node[] parts;
        readonly int pelvis;
        readonly List<Sample> samples = [];
        readonly Stack<Sample> spare = [];

        public int Shots = -1;
        public bool Dead, HandsFree;

        Node? grenade;
        double threwAt;

        /// <summary>It is in his hand for as long as the host's soldier has it there.</summary>
        public bool Throwing
        {
            get;
            set
            {
                if (value && !field) (threwAt, grenade) = (Time.Now, LXGrenade.InHand(Brain.Body.Body.Hands[1].Node, smoke: false));
                else if (grenade && (!value || Time.Now - threwAt > LXSoldierBody.ThrowTime * LXSoldierBody.ReleaseAt)) grenade!.Destroy();
                field = value;
            }
        }

        /// <summary>When the last reload ended, or will.</summary>
        public double ReloadEnd = -10;

        /// <summary>It is full when that is over.</summary>
        public LXGun? Reloading;

        public Puppet(LXBrain brain, int owner)
        {
            (Brain, Owner) = (brain, owner);
            parts = [.. brain.Body.Body.Parts.Select(static part => part.Node)];
            pelvis = brain.Body.Body.Pelvis.Index;
            // he neither thinks nor moves by himself
            brain.Enabled = brain.Body.Enabled = false;
            brain.Body.Freeze();
        }

        public int Parts => parts.Length;

        // ---- what came ----

        /// <summary>A copy of the newest, because a snapshot may leave parts out; none if it is older than that.</summary>
        public Sample? Begin(float at)
        {
            if (samples.Count > 0 && at <= samples[^1].At) return null;
            var sample = spare.TryPop(out var used) ? used : new Sample(parts.Length);
            sample.At = at;
            if (samples.Count > 0)
            {
                samples[^1].Places.CopyTo(sample.Places, 0);
                samples[^1].Turns.CopyTo(sample.Turns, 0);
            }
            else Array.Fill(sample.Turns, Quaternion.Identity);
            return sample;
        }

        public void Add(Sample sample)
        {
            samples.Add(sample);
            while (samples.Count > MostSamples) Forget(1);
        }

        void Forget(int count)
        {
            for (var i = 0; i < count; i++) spare.Push(samples[i]);
            samples.RemoveRange(0, count);
        }

        // ---- what is shown ----

        /// <summary>Poses him as he was at this moment of the host's clock.</summary>
        public void Show(float moment, bool own)
        {
            if (samples.Count == 0 || !Brain) return;
            var (from, to, share) = Around(moment);
            var ahead = own ? LXPredict.Ahead(Brain, Vector3.Lerp(from.Places[pelvis], to.Places[pelvis], share)) : default;
            for (var i = 0; i < parts.Length; i++)
                parts[i].SetPose(Vector3.Lerp(from.Places[i], to.Places[i], share) + ahead,
                    Rotations.SlerpBeyond(from.Turns[i], to.Turns[i], share));
            HoldNeck();
            HoldArms();
            if (!Dead) Walk();
            if (Reloading && Time.Now >= ReloadEnd)
            {
                Reloading!.Refill();
                Reloading = null;
            }
            // his own hands hold the player's weapon, while he has both
            if (Brain.Body.Rifle is not { } weapon || !weapon || Dead) return;
            weapon.Told = (own && Brain.Body.CanHoldRifle) || !weapon.Held ? null
                : (Vector3.Lerp(from.Places[^1], to.Places[^1], share), Rotations.SlerpBeyond(from.Turns[^1], to.Turns[^1], share));
        }

        (Sample From, Sample To, float Share) Around(float moment)
        {
            var newer = 0;
            while (newer < samples.Count && samples[newer].At <= moment) newer++;
            if (newer == samples.Count) newer = -1;
            if (newer == 0) return (samples[0], samples[0], 0);
            if (newer > 0)
            {
                var (from, to) = (samples[newer - 1], samples[newer]);
                if (newer > 1) Forget(newer - 1);
                return (from, to, (moment - from.At) / (to.At - from.At));
            }
            // nothing newer has come: he goes on for a moment
            var (last, before) = (samples[^1], samples[Math.Max(samples.Count - 2, 0)]);
            var between = last.At - before.At;
            return between < 0.001f ? (last, last, 0)
                : (before, last, MathF.Min(1 + MathF.Min(moment - last.At, MovesOn) / between, Beyond));
        }

        /// <summary>Metres: as far as steps are heard, how high a foot is off the ground, and how low when it stands again.</summary>
        const float StepsHeard = 32, Lifted = 0.11f, Landed = 0.075f;

        /// <summary>Metres a second: who is slower shuffles, who is faster was put elsewhere.</summary>
        const float Shuffles = 0.45f, Jumps = 12;

        const double StepSeconds = 0.18;

        readonly bool[] lifted = new bool[2];
        Vector3 walkedTo;
        double nextStep, walkedAt = -1;

        /// <summary>Nobody tells of his steps: they are heard when his feet come down.</summary>
        void Walk()
        {
            var (here, seconds) = (parts[pelvis].Position, (float)Math.Clamp(Time.Now - walkedAt, 0.001, 0.25));
            var (speed, first) = ((here - walkedTo).Flat.Length() / seconds, walkedAt < 0);
            (walkedTo, walkedAt) = (here, Time.Now);
            if (first || speed > Jumps || Vector3.Distance(LXAudio.Ear, here) > StepsHeard) return;
            for (var side = 0; side < 2; side++)
            {
                var foot = Brain.Body.Body.Feet[side].Node.Position;
                var met = Physics.Ray(foot + 0.3f * Vector3.UnitY, -Vector3.UnitY, 1.2f, out var ground, LXSoldierBody.GroundMask);
                var above = met ? foot.Y - ground.Point.Y : 0.06f;
                if (above > Lifted) lifted[side] = true;
                if (!lifted[side] || above > Landed) continue;
                lifted[side] = false;
                if (speed < Shuffles || Time.Now < nextStep) continue;
                nextStep = Time.Now + StepSeconds;
                Steps++;
                LXAudio.Footstep(foot, speed, here.Y - (foot.Y - above) < 0.75f ? 1 : 0, Brain.Body);
            }
        }

        /// <summary>So many were heard.</summary>
        public int Steps { get; private set; }

        /// <summary>Two samples far apart could turn a head right round.</summary>
        void HoldNeck()
        {
            var body = Brain.Body.Body;
            if (body.Head.Lost || !body.Head.Joint) return;
            var rest = body.Chest.Node.Rotation * body.Head.RestRelative;
            body.Head.Node.Rotation = Rotations.Toward(rest, body.Head.Node.Rotation, Dead ? NeckDead : NeckLiving);
            PutBack(body.Head, 0);
        }

        /// <summary>
        /// Metres that an arm may be out of its joint: it moves straight from sample to sample, and the shoulder doesn't.
        /// </summary>
        const float Loose = 0.035f;

        /// <summary>From the shoulder on: what hangs on an arm goes along with it.</summary>
        void HoldArms()
        {
            var body = Brain.Body.Body;
            for (var side = 0; side < 2; side++)
            {
                PutBack(body.UpperArms[side], Loose);
                PutBack(body.Forearms[side], Loose);
                PutBack(body.Hands[side], Loose);
            }
        }

        static void PutBack(LXBone part, float loose)
        {
            if (part.Lost || part.Joint is not { To: { } parent } joint || !joint) return;
            var gap = parent.Node.PointToWorld(joint.ToAnchor) - part.Node.PointToWorld(joint.Anchor);
            if (gap.LengthSquared() > loose * loose) part.Node.Position += gap;
        }

        public void Die()
        {
            if (Dead) return;
            Dead = true;
            LXHitSound.Grunt(Brain, Brain.Here);
            Brain.Body.Body.Kill();
            foreach (var part in Brain.Body.Body.Parts) part.Body.Kinematic = true;
        }
    }
}
