namespace Lorvex;

/// <summary>
/// Sees to it that everybody in the battle is dressed: who has just come, and who changes his clothes. Late, so that nobody is drawn
/// before he has any.
/// </summary>
[Order(1150)]
public sealed class LXSkinManager : Component
{
    /// <summary>Seconds between two looks at what somebody wears.</summary>
    const float LookAgain = 0.25f;

    double nextLook;

    protected override void Late()
    {
        var look = Time.Unscaled >= nextLook;
        if (look) nextLook = Time.Unscaled + LookAgain;
        foreach (var soldier in LXBrain.All)
        {
            if (!soldier || !soldier.Body || !soldier.Body.Skeleton) continue;
            if (LXSkin.Of(soldier.Body.Skeleton) is { } skin)
            {
                if (look) skin.Refresh();
            }
            else Dress(soldier);
        }
    }

    static void Dress(LXBrain soldier)
    {
        if (!LXSkin.Available)
        {
            LXSoldierTemplate.Shapes(soldier.Body.Skeleton, LXSkin.TapeColorOf(soldier));
            return;
        }
        // his number decides what he looks like
        LXNet.ScanSoldiers();
        LXSkin.Create(soldier);
    }
}
