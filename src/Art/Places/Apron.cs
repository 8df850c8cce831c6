namespace Lorvex.Art;

/// <summary>What stands around on an airfield, or no longer stands.</summary>
static class Apron
{
    const string Steel = "metal post|iron";
    const string Rust = "metal post|rust";
    const string Stone = "concrete blocks|concrete";

    // Metres up to its lamps, and up to where a fallen one broke.
    const float MastTall = 12;
    const float Stump = 1.1f;

    /// <summary>It lights where planes are loaded at night. What fell lies along z.</summary>
    public static void Mast(House mast, bool fallen)
    {
        mast.Put(Stone, Solids.Box(0.7f, 0.9f, 0.7f, 0.03f).Move(0, -0.2f, 0), loose: false);
        if (!fallen)
        {
            mast.Put(Steel, Solids.Lathe(9, (0, 0), (0.17f, 0), (0.09f, MastTall), (0, MastTall)).Turn(-90, 0, 0), loose: false);
            Lamps(new(0, MastTall, 0), Vector3.UnitX, Vector3.UnitZ);
            return;
        }
        mast.Put(Steel, Solids.Lathe(9, (0, 0), (0.17f, 0), (0.16f, Stump), (0.1f, Stump - 0.1f)).Turn(-90, 0, 0), loose: false);
        // it hangs on to what is left by a strip
        mast.Rod(Steel, new(0, Stump, 0.1f), new(0.1f, 0.2f, 2.6f), 0.15f, 9);
        mast.Rod(Steel, new(0.1f, 0.2f, 2.6f), new(0.35f, 0.12f, MastTall), 0.11f, 9);
        Lamps(new(0.35f, 0.3f, MastTall), Rotations.Euler(0, 8, 35) * Vector3.UnitX, -Vector3.UnitY);

        void Lamps(Vector3 at, Vector3 along, Vector3 ahead)
        {
            mast.Beam(Steel, at - along * 1.1f, at + along * 1.1f, 0.09f, 0.09f);
            for (var i = 0; i < 4; i++)
            {
                if (mast.Chance() < 0.3f) continue;
                var lamp = at + along * (0.6f * i - 0.9f);
                mast.Beam("metal lamps|dark iron", lamp + ahead * 0.05f, lamp + ahead * 0.32f - Vector3.UnitY * 0.06f, 0.42f, 0.34f);
            }
        }
    }

    /// <summary>On wheels: one climbs into a plane by them.</summary>
    public static void Stairs(House stairs)
    {
        const int steps = 15;
        const float half = 0.62f;
        const string paint = "metal stairs|white iron";
        var low = new Vector3(0, 0.5f, 2.6f);
        var high = new Vector3(0, 3.3f, -1.2f);
        var end = high - Vector3.UnitZ * 1.4f;
        var rail = Vector3.UnitY * 1.05f;
        for (var i = 1; i < steps; i++)
        {
            var at = Vector3.Lerp(low, high, (float)i / steps);
            stairs.Beam(Steel, at - Vector3.UnitX * half, at + Vector3.UnitX * half, 0.24f, 0.035f, Vector3.UnitY);
        }
        stairs.Beam(Steel, high, end, 2 * half, 0.05f);
        foreach (var x in new[] { -half, half })
        {
            var aside = new Vector3(x, 0, 0);
            stairs.Beam(paint, low + aside, high + aside, 0.05f, 0.28f);
            stairs.Beam(paint, high + aside, end + aside, 0.05f, 0.28f);
            stairs.Rod(paint, low + aside + rail, high + aside + rail, 0.025f, 6);
            stairs.Rod(paint, high + aside + rail, end + aside + rail, 0.025f, 6);
            foreach (var post in new[] { low, Vector3.Lerp(low, high, 0.33f), Vector3.Lerp(low, high, 0.66f), high, end })
                stairs.Rod(paint, post + aside, post + aside + rail, 0.022f, 6);
            // the frame that it is pushed by
            stairs.Beam(Rust, new(x, 0.42f, 2.7f), new(x, 0.42f, -2.7f), 0.1f, 0.14f);
            foreach (var z in new[] { -0.9f, -2.5f }) stairs.Beam(paint, new(x, 0.45f, z), new(x, 3.2f, z), 0.09f, 0.09f);
            stairs.Beam(paint, new(x, 0.5f, -0.9f), new(x, 3.1f, -2.5f), 0.05f, 0.05f);
            foreach (var z in new[] { 2, -2.2f })
                stairs.Put("rubber wheels|rubber", Solids.Cylinder(0.3f, 0.16f, 14).Turn(0, 90, 0).Move(x * 1.2f, 0.3f, z));
        }
    }
}
