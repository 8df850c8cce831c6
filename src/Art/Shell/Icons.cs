/*
 * Draws the white button signs and offers each as a recipe of its own under Lorvex/Icons/. The
 * table holds two SVG path strings for each sign, some of them put together by Circle, Ring and
 * Gear when the table is set up. All turns the entries into recipes, and only when one is made
 * does Draw parse its strings, fill the first and erase the second from it.
 */
using SkiaSharp;

namespace Lorvex.Art;

/// <summary>White signs for buttons, drawn on a sheet of 64 x 64: what is filled, and what is cut out of it again.</summary>
static class Icons
{
    const int Size = 128;

    /// <summary>
    /// Draw splits Filled at each capital Z, so every outline in it has to begin with its own M and
    /// close with a capital Z. Cut stays one path, where direction counts: in the backpack the
    /// inner pocket outline runs against the outer one, so it is spared and only a frame is cut.
    /// </summary>
    static readonly (string Name, string Filled, string Cut)[] icons =
    [
        ("play", "M18 10 L54 32 L18 54 Z", ""),
        ("exit", "M10 8 H36 V17 H19 V47 H36 V56 H10 Z M27 27 H41 V16 L58 32 L41 48 V37 H27 Z", ""),
        ("team",
            $"{Circle(45, 22, 8)} M43 56 C43 46 41 39.5 37 35 C39 33.5 41.5 33 45 33 C54 33 60 40 60 56 Z {Circle(22, 19, 10)} M5 56 C5 "
                + "40 12 32 22 32 C32 32 39 40 39 56 Z", ""),
        ("rifle",
            "M2 29 L17 26 H24 L26 23 H38 L40 26 H50 V27.5 H62 V30 H50 V33 H37 C37.5 40 40 45 44 48 L37 52 C32 47 29.5 41 29 34 H26 L24 44 "
                + "H18 L19.5 34 L17 33 L9 36 L3 42 Z M55 22 H57.5 V28 H55 Z", ""),
        ("gear", Gear(), Circle(32, 32, 9)),
        ("crown",
            $"M7 21 L20 33 L32 13 L44 33 L57 21 L52 46 H12 Z M12 49 H52 V55 H12 Z {Circle(7, 19, 4)} {Circle(32, 11, 4)} "
                + $"{Circle(57, 19, 4)}", ""),
        ("shovel",
            "M52.2 8.2 L55.8 11.8 L31.8 35.8 L28.2 32.2 Z M48.6 4.4 L51.4 1.6 L62.4 12.6 L59.6 15.4 Z M21 25 L39 43 L31 51 C25 56 16 59 5 "
                + "59 C5 48 8 39 13 33 Z", ""),
        ("backpack", "M24 12 C24 4 40 4 40 12 C48 14 51 20 51 28 V58 H13 V28 C13 20 16 14 24 12 Z M5 34 H10 V54 H5 Z M54 34 H59 V54 H54 Z",
            "M28 11.5 C28 8 36 8 36 11.5 Z M20 24 H44 V27 H20 Z M20 36 H44 V51 H20 Z M23 39 V48 H41 V39 Z"),
        ("phone", "M20 3 H44 C47 3 49 5 49 8 V56 C49 59 47 61 44 61 H20 C17 61 15 59 15 56 V8 C15 5 17 3 20 3 Z",
            "M19 10 H45 V50 H19 Z M28 54 H36 V57 H28 Z"),
        ("grenade", $"{Circle(29, 40, 18)} M22 10 H36 V24 H22 Z M36 10 C48 12 53 24 53 38 L48 39 C47 28 44 19 36 17 Z",
            $"M11 38 H47 V41 H11 Z M27.5 24 H30.5 V58 H27.5 Z"),
        ("bandage", "M8 16 H56 V56 H8 Z M22 8 H42 V14 H22 Z", "M28 24 H36 V32 H44 V40 H36 V48 H28 V40 H20 V32 H28 Z M26 11 H38 V14 H26 Z"),
        ("rocket", "M3 32 C10 21 22 19 32 27 V37 C22 45 10 43 3 32 Z M32 29 H60 V35 H32 Z M50 20 H56 V29 H50 Z M50 35 H56 V44 H50 Z",
            "M20 21 H22 V43 H20 Z"),
        ("jammer", "M12 30 H52 V58 H12 Z M17 8 H21 V30 H17 Z M30 4 H34 V30 H30 Z M43 8 H47 V30 H43 Z",
            $"M18 37 H38 V40 H18 Z M18 45 H38 V48 H18 Z {Circle(45, 42, 3)}"),
        ("drone",
            $"{Circle(14, 14, 11)} {Circle(50, 14, 11)} {Circle(14, 50, 11)} {Circle(50, 50, 11)} M25 24 H39 L41 32 L39 42 H25 L23 32 Z "
                + "M16 13 L28 25 L25 28 L13 16 Z M48 13 L36 25 L39 28 L51 16 Z M16 51 L28 39 L25 36 L13 48 Z M48 51 L36 39 L39 36 L51 48 "
                + "Z",
            $"{Ring(14, 14)} {Ring(50, 14)} {Ring(14, 50)} {Ring(50, 50)}"),
    ];

    [Recipes]
    static IEnumerable<Recipe> All() =>
        icons.Select(icon => new Recipe("Lorvex/Icons/" + icon.Name, work => work.Save(Draw(icon.Filled, icon.Cut)), 0.02f));

    static Painting Draw(string filled, string cut) => Drawn.Paint(Size, Size, canvas =>
    {
        using var brush = new SKPaint { Color = SKColors.White, IsAntialias = true };
        // the paths run from the top left
        canvas.Scale(Size / 64f, Size / -64f);
        // Applied to a point before the scaling above: y 0 becomes -64 and then row 128, y 64
        // becomes row 0. Called before Scale, it would push the whole sheet to negative rows.
        canvas.Translate(0, -64);
        // one by one: where two lie over each other, neither takes from the other
        foreach (var piece in filled.Split('Z', StringSplitOptions.RemoveEmptyEntries))
            using (var path = SKPath.ParseSvgPathData(piece + 'Z')) canvas.DrawPath(path, brush);
        // DstOut takes away by the brush's opacity and ignores its colour, so the white brush can
        // stay. It has to come after all filled pieces, or a later one would paint over the hole.
        brush.BlendMode = SKBlendMode.DstOut;
        using (var path = SKPath.ParseSvgPathData(cut)) canvas.DrawPath(path, brush);
    });

    /// <summary>
    /// Two half arcs, since an arc that ends where it starts draws nothing. Circle(32, 32, 9) gives
    /// M23 32, an arc 18 to the right and one 18 back.
    /// </summary>
    static string Circle(double x, double y, double radius) =>
        FormattableString.Invariant(
            $"M{x - radius} {y} a{radius} {radius} 0 1 0 {2 * radius} 0 a{radius} {radius} 0 1 0 {-2 * radius} 0 Z");

    /// <summary>The hole of a rotor's guard, with the blade left in it.</summary>
    static string Ring(double x, double y) =>
        FormattableString.Invariant(
            $"M{x - 7.5} {y - 2} A7.5 7.5 0 0 1 {x + 7.5} {y - 2} Z M{x - 7.5} {y + 2} A7.5 7.5 0 0 0 {x + 7.5} {y + 2} Z");

    static string Gear()
    {
        const int teeth = 8;
        var path = "";
        for (var i = 0; i < teeth; i++)
            foreach (var (angle, radius) in ((double, double)[])[(-0.30, 21), (-0.20, 29), (0.20, 29), (0.30, 21)])
            {
                // Angles are parts of one tooth's 45 degrees, counted clockwise from the top. The
                // first corner, -0.30 at radius 21, lies at -13.5 degrees and gives M27.1 11.58.
                var (sin, cos) = Math.SinCos((i + angle) * Math.Tau / teeth);
                path += FormattableString.Invariant($"{(path == "" ? 'M' : 'L')}{32 + sin * radius:0.##} {32 - cos * radius:0.##} ");
            }
        return path + "Z";
    }
}
