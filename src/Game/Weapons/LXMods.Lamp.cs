namespace Lorvex;

/// <summary>The lamp at a weapon's handguard.</summary>
public sealed partial class LXMods
{
    internal const string LampName = "LX light";

    /// <summary>How bright it is.</summary>
    internal const float LampPower = 3.2f;

    static Material? body, glassOff, glassOn;

    static void SyncLamp(Node weapon, LXWeaponDef def, bool wanted, bool shines)
    {
        var lamp = weapon.Child(LampName);
        if (!wanted)
        {
            lamp?.Destroy();
            return;
        }
        lamp ??= MakeLamp(weapon, def);
        lamp.Child("Beam")!.Active = shines;
        lamp.Child("Glass")!.Get<MeshRenderer>()!.Material = shines ? glassOn : glassOff;
    }

    static Node MakeLamp(Node weapon, LXWeaponDef def)
    {
        body ??= Paint(new(0.08f, 0.08f, 0.085f), 0.4f);
        glassOff ??= Paint(new(0.55f, 0.58f, 0.6f), 0.95f);
        glassOn ??= Shining();
        var (radius, length) = def.Pistol ? (0.014f, 0.03f) : (0.0125f, 0.055f);
        var lamp = new Node(LampName, weapon) { LocalPosition = LampAt(def, radius) };
        Tube("Body", 0, length, 2 * radius, body);
        Tube("Head", length, 0.012f, 2.6f * radius, body);
        Tube("Glass", length + 0.0125f, 0.001f, 2.3f * radius, glassOff);
        new Node("Beam", lamp) { LocalPosition = new(0, 0, length + 0.02f) }.Add(new Light
        {
            Kind = LightKind.Spot,
            SpotAngle = 48,
            Range = 38,
            Color = new(1, 0.96f, 0.88f),
            Intensity = LampPower,
        });
        return lamp;

        // the built-in cylinder stands upright and is 2 tall
        void Tube(string name, float z, float halfLength, float across, Material material)
        {
            var tube = LXWeaponModel.Show(lamp, name, Shapes.Cylinder, [material], new(0, 0, z)).Node;
            tube.LocalRotation = Rotations.Euler(90, 0, 0);
            tube.LocalScale = new(across, halfLength, across);
        }
    }

    /// <summary>Below a pistol's barrel, else at the right side of the handguard, before the hand.</summary>
    static Vector3 LampAt(LXWeaponDef weapon, float radius)
    {
        var kit = weapon.Kit!;
        if (weapon.Pistol) return kit.Muzzle + new Vector3(0, -0.035f, -0.06f);
        var at = kit.Support.Z + 0.06f;
        var guard = ReceiverSurface.Within(weapon, new(0, 1), new(at - 0.03f, at + 0.03f));
        return new(guard.Max.X + radius, kit.Muzzle.Y - 0.012f, at);
    }

    static Material Paint(Color color, float gloss)
    {
        var paint = (Material)new Material("Standard") { Color = color }.Keep();
        paint.Set("_Glossiness", gloss);
        return paint;
    }

    static Material Shining()
    {
        var glass = Paint(new(1, 0.97f, 0.88f), 0.95f);
        glass.Set("_EmissionColor", new Color(3, 2.85f, 2.55f));
        return glass;
    }
}
