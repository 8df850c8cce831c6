namespace Lorvex;

/// <summary>What lives for the whole run, in the order in which it begins. A new service is one line here.</summary>
public static class LXStartUp
{
    public static StartUp Table => new(LXScenes.BootScene,
    [
        ("scenes", LXScene.Add),
        ("skin", LXUiSkin.Apply),
        ("input", LXTouchControls.Boot),
        ("loading screen", LXLoading.Boot),
        ("stalls", LXHitch.Boot),
        ("field", LXTrenchField.Boot),
        ("moves", LXMoveLib.Boot),
    ],
    [
        ("splash", LXIntro.Boot),
        ("buttons", LXTap.Boot),
        ("mouse", LXPc.Boot),
        ("pause menu", LXPauseMenu.Boot),
        ("corpses", LXCorpses.Boot),
        ("weather", LXWeather.Boot),
        ("front ambience", LXFrontAmbience.Boot),
    ]);
}
