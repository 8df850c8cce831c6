using System.Collections;

namespace Lorvex.Backstage;

/// <summary>Takes longer than most: of all stages, such ones begin first.</summary>
[AttributeUsage(AttributeTargets.Class)]
sealed class LongAttribute : Attribute;

/// <summary>
/// A small scene that shows one capability: to play with, or to run by itself and save its pictures. A class named
/// RagdollsStage is started as "ragdolls".
/// </summary>
public abstract partial class Stage
{
    /// <summary>One line for the list.</summary>
    public abstract string Shows { get; }

    /// <summary>Parts of the warnings and errors that it provokes on purpose; all others are faults.</summary>
    public virtual string[] Provokes => [];

    /// <summary>Pixels of its pictures. A large scene takes the software driver long enough with half of them.</summary>
    public virtual string Size => "1280x720";

    /// <summary>Switches of the game that it is always played with.</summary>
    public virtual string[] PlayedWith => [];

    /// <summary>The player has his bunker: it is where the game begins, and where he comes back to.</summary>
    public virtual bool HasBunker => false;

    /// <summary>Makes the scene.</summary>
    public abstract void Build();

    /// <summary>
    /// The unattended run: waits, checks with <see cref="Check"/>, saves with <see cref="Picture"/>. Time advances a
    /// fiftieth of a second a frame, however long it takes.
    /// </summary>
    public abstract IEnumerator Play();

    /// <summary>What the line behind "ok:" says: measured figures belong there.</summary>
    protected internal string Result = "";

    internal readonly List<string> Faults = [];
    internal string Folder = "";

    protected void Check(bool fits, string otherwise)
    {
        if (!fits) Faults.Add(otherwise);
    }

    /// <summary>All that lives for the whole run, as when a player starts the program.</summary>
    protected static void BeginGame()
    {
        foreach (var (_, begin) in LXStartUp.Table.Before) begin();
        // nobody feels a frame that waits for its code, or for a tree
        foreach (var (name, begin) in LXStartUp.Table.After)
            if (!Pictures.DrawOnlyAsked || name is not ("code" or "models")) begin();
    }

    /// <summary>Other machines don't wait for this one: from now on frames take as long as they take, and none waits for code.</summary>
    protected static void LiveInRealTime(int mostFrames = 60)
    {
        Time.LockedRate = 0;
        Time.FrameCap = mostFrames;
        Code.MakeReady(typeof(LXStartUp).Assembly);
    }

    /// <summary>Real seconds after which nobody waits any longer.</summary>
    private protected const double MostPatience = 20;

    /// <summary>
    /// Until it is so: what another thread, another machine or a slow frame brings comes when it comes. Not for ever; whether it came, a
    /// check behind it says.
    /// </summary>
    protected static Wait Patiently(Func<bool> so)
    {
        var latest = Time.Real + MostPatience;
        return Wait.Until(() => so() || Time.Real > latest);
    }

    /// <summary>The soldier whom the player leads.</summary>
    protected static LXBrain? Me => LXBattle.Instance is { } battle && battle ? battle.OnFoot.Soldier : null;

    /// <summary>The battle has begun, under a clear sky at noon.</summary>
    protected static Wait PlayerAtNoon()
    {
        Quality.Samples = 1;
        LXWeather.TestNoon();
        LXOverrides.Now.TestSky = 1;
        return Wait.Until(static () => Me && !LXLoader.Busy);
    }

    /// <summary>Degrees from the lower to the upper edge of what the player sees.</summary>
    protected static float SeenDegrees()
    {
        var eye = LXBattle.Instance!.View!;
        var area = eye.PixelViewport;
        var middle = area.X + area.Z / 2;
        var (_, low) = eye.ScreenToRay(new(middle, area.Y));
        var (_, high) = eye.ScreenToRay(new(middle, area.Y + area.W));
        return MathF.Acos(Vector3.Dot(low, high)) / Angles.ToRadians;
    }

    /// <summary>Of a small picture that it takes now: the strongest colour of each pixel, 0 to 255.</summary>
    protected static byte[] BrightnessOf(Camera eye)
    {
        var picture = new Picture(160, 90);
        var seen = new byte[160 * 90];
        eye.Draw(picture);
        ReadBack.Ask(picture, pixels =>
        {
            for (var i = 0; i < seen.Length; i++) seen[i] = Math.Max(pixels[i * 4], Math.Max(pixels[i * 4 + 1], pixels[i * 4 + 2]));
        });
        ReadBack.Await();
        return seen;
    }

    /// <summary>yield return Picture("dawn") saves the finished screen as dawn.png.</summary>
    protected Wait Picture(string name)
    {
        Pictures.SaveScreen(Path.Combine(Folder, name + ".png"));
        return Wait.EndOfFrame;
    }
}
