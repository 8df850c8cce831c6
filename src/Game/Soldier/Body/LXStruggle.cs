namespace Lorvex;

/// <summary>
/// Who lies wounded doesn't lie still: hands clutch at the chest, legs kick and draw up, the head rolls. It comes in bursts
/// and grows weaker the longer he lies.
/// </summary>
public sealed class LXStruggle : Component
{
    /// <summary>0 none, 3 the most.</summary>
    public static float Power = 2.4f;

    sealed class State
    {
        /// <summary>Shifts the noise, so that no two move alike.</summary>
        public float Seed;

        public double Since, Until;
        public bool Bursts;
    }

    static LXStruggle? instance;

    readonly Dictionary<LXBrain, State> lying = [];

    /// <summary>One for the whole run.</summary>
    public static void Boot()
    {
        if (!instance) instance = new Node("Lorvex struggle").Keep().Add<LXStruggle>();
    }

    public static bool Lying(LXBrain soldier) => soldier is { Alive: true, Body: { Animated: false, Frozen: false } body } && (body.Downed || body.Phase is LXBodyPhase.Falling or LXBodyPhase.OnGround);

    protected override void Step()
    {
        if (Power <= 0) return;
        foreach (var soldier in LXBrain.All)
        {
            if (Lying(soldier))
            {
                soldier.Body.Body.GroundNeck(true);
                Struggle(soldier);
            }
            else if (lying.Remove(soldier)) soldier.Body.Body.GroundNeck(false);
        }
    }

    void Struggle(LXBrain soldier)
    {
        if (!lying.TryGetValue(soldier, out var state))
            lying[soldier] = state = new State { Seed = (soldier.Id & 0x3FF) * 0.731f, Since = Time.Now, Until = Time.Now + 0.6 };
        if (Time.Now > state.Until)
        {
            state.Bursts = !state.Bursts;
            state.Until = Time.Now + (state.Bursts ? Rand.Range(1.5f, 4) : Rand.Range(0.35f, 1.1f));
        }
        var strength = Power * (state.Bursts ? 1 : 0.3f) * (1 - 0.4f * Math.Clamp((float)(Time.Now - state.Since) / 90, 0, 1));
        if (strength <= 0.01f) return;

        var (body, time) = (soldier.Body.Body, (float)(2.3 * Time.Now % 4096) + state.Seed);
        for (var side = 0; side < 2; side++) Limbs(body, side, time, strength);
        Trunk(body, time, state.Seed, strength);
    }

    static float Noise(float x, float y) => Perlin.Noise(x, y);

    static void Limbs(LXSkeleton body, int side, float time, float strength)
    {
        var own = 17.3f * side;
        var hand = body.Hands[side];
        var clutch = (body.Chest.Body.Position - hand.Body.Position) * (6 * Noise(0.4f * time, own + 9));
        var jerk = new Vector3(Noise(time, own) - 0.5f, Noise(own, 1.3f * time) - 0.35f, Noise(0.7f * time, own + 5) - 0.5f) * 26;
        Push(hand, clutch + jerk + Vector3.UnitY * (5 * MathF.Max(MathF.Sin(0.9f * time + own), 0)));
        Turn(body.Forearms[side], new Vector3(Noise(time, own + 3) - 0.5f, 0, Noise(own + 4, time) - 0.5f) * 14);

        // kicks out, draws up
        var kick = MathF.Sin(1.7f * time + own) * Noise(0.5f * time, own + 11);
        var away = (body.Shins[side].Body.Position - body.Pelvis.Body.Position).Normalised;
        Push(body.Shins[side], away * (18 * kick) + Vector3.UnitY * (4 * MathF.Max(-kick, 0)));
        Turn(body.Thighs[side], new Vector3((Noise(0.8f * time, own + 7) - 0.5f) * 10, 0, 0));

        void Push(LXBone part, Vector3 acceleration)
        {
            if (!part.Lost) part.Body.AddForce(acceleration * strength, Platform.Push.Acceleration);
        }

        void Turn(LXBone part, Vector3 acceleration)
        {
            if (!part.Lost) part.Body.AddTorque(acceleration * strength, Platform.Push.Acceleration);
        }
    }

    /// <summary>The chest heaves, the head rolls and comes back.</summary>
    static void Trunk(LXSkeleton body, float time, float seed, float strength)
    {
        var (chest, head) = (body.Chest.Body, body.Head.Body);
        chest.AddForce(Vector3.UnitY * (7 * MathF.Max(Noise(0.6f * time, seed) - 0.45f, 0) * strength), Push.Acceleration);
        chest.AddTorque(new Vector3(0, 0, strength * (Noise(seed, 0.5f * time) - 0.5f) * 9), Push.Acceleration);
        var (looks, lies) = (head.Rotation, chest.Rotation);
        var back = Vector3.Cross(looks.Up, lies.Up) * 30 + Vector3.Cross(looks.Forward, lies.Forward) * 18 - head.Spin * 2;
        head.AddTorque(looks.Right * ((Noise(1.1f * time, seed + 2) - 0.5f) * 5 * strength) + back, Push.Acceleration);
    }
}
