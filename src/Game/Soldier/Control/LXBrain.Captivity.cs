namespace Lorvex;

/// <summary>Who has given up, and what became of him.</summary>
public sealed partial class LXBrain
{
    public enum Captivity { None, Surrendered, Escorted, Held, Condemned }

    public Captivity Captive;
}
