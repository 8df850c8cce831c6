namespace Lorvex;

/// <summary>
/// What a soldier takes before his eyes in the battle: his map, his backpack, what a dead man carried, weapons and clothes at a supply
/// crate. He walks on with it.
/// </summary>
public sealed class LXInHand : LXScreen
{
    public LXInHand() : base(LXTakes.Mouse | LXTakes.Hands | LXTakes.Focus | LXTakes.Eyes)
    {
        Possible = static () => Free;
        NoticeAt = 1011;
    }

    /// <summary>
    /// He has a soldier who looks at no drone's picture, and nothing larger lies over the battle. Who lies wounded can still look into
    /// his bag, and on his map.
    /// </summary>
    public static bool Free => !LXScreens.Take(LXTakes.Keys) && !LXGameMaster.On && !LXPiloting.Busy
        && LXBattle.Instance is { OnFoot.Soldier: { Alive: true } } battle && battle;

    /// <summary>And he is on his feet.</summary>
    public static bool FreeToTake => Free && !LXHealth.IsDown(LXBattle.Instance!.OnFoot.Soldier!);
}
