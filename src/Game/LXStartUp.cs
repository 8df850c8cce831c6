namespace Lorvex;

/// <summary>
/// What lives for the whole run, in the order in which it begins. A new service is a row: mostly one object with one
/// component, made once and kept across scenes; some have something else to do.
/// </summary>
public static class LXStartUp
{
    public static StartUp Table => new(LXScenes.BootScene,
    [
        ("borrowed profile", LXUnattended.Boot),
        ("run log", LXCrashLog.Boot),
        ("saved profile", LXLocalSave.Restore),
        ("old purchases", LXOldPurchases.PayBack),
        ("friend test", LXFriendTest.Boot),
        ("scenes", LXScene.Add),
        ("skin", LXUiSkin.Apply),
        Seen<LXTouchControls>(),
        Seen<LXLoading>(),
        Everywhere<LXHitch>(),
        ("field", LXTrenchField.Boot),
        ("moves", LXMoveLib.Boot),
    ],
    [
        ("splash", LXIntro.Boot),
        ("code", static () =>
        {
            if (!Engine.Headless) Code.MakeReady(typeof(LXStartUp).Assembly);
        }),
        ("models", static () =>
        {
            if (!Engine.Headless) LXModels.ReadAhead();
        }),
        Seen<LXFarTrees>(),
        Seen<LXTap>(),
        Seen<LXUiRestyle>(),
        Seen<LXPc>(),
        Played<LXPauseMenu>(),
        Played<LXGameMaster>(),
        Seen<LXMultiplayer>(),
        ("bunker", LXBunker.Boot),
        Everywhere<LXSaveLater>(),
        Everywhere<LXPaymaster>(),
        Seen<LXBravo>(),
        Played<LXQuests>(),
        Seen<LXLocalSave>(),
        Seen<LXAccount>(),
        Played<LXSocial>(),
        Played<LXRelay>(),
        ("update", LXUpdate.Boot),
        Seen<LXKickBox>(),
        Played<LXVoice>(),
        Everywhere<LXCorpses>(),
        Everywhere<LXDrones>(),
        Seen<LXDroneHud>(),
        Seen<LXDroneCrate>(),
        Everywhere<LXMotorPool>(),
        Everywhere<LXBotDrive>(),
        Seen<LXVehPanel>(),
        Seen<LXGunHud>(),
        Seen<LXRideHint>(),
        Seen<LXSeatFigures>(),
        Everywhere<LXHealth>(),
        // after what is written before his eyes: there is no room for them
        Seen<LXNames>(),
        Everywhere<LXPerf>(),
        Seen<LXPerfMode>(),
        Seen<LXPerfHud>(),
        Seen<LXPostFx.Watcher>(),
        Seen<LXPotato>(),
        Seen<LXPerfScatter>(),
        Everywhere<LXMortar>(),
        Everywhere<LXOffensive>(),
        Everywhere<LXWeaponPose>(),
        Seen<LXGun.Keeper>(),
        Everywhere<LXMods>(),
        Seen<LXDig>(),
        Everywhere<LXEmote>(),
        Everywhere<LXWeather>(),
        Seen<LXFrontAmbience>(),
        Seen<LXSafeZone>(),
        Everywhere<LXBaseGuard>(),
        Everywhere<LXSquadField>(),
        Seen<LXSquadSigns>(),
        Seen<LXBaseIcons>(),
        Seen<LXHudTop>(),
        Seen<LXScreens>(),
        Seen<LXMap>(),
        Everywhere<LXInv>(),
        Everywhere<LXBaseCrate>(),
        Seen<LXBackpack>(),
        Seen<LXLoadout>(),
        Seen<LXWar>(),
        Seen<LXEndScreen>(),
        Seen<LXNetLine>(),
        Played<LXSpawnPick>(),
        Seen<LXWelcome>(),
        Everywhere<LXRealism>(),
        Seen<LXSuppress>(),
        Seen<LXBreath>(),
        Seen<LXRpgScope>(),
        Seen<LXMg5Dot>(),
        ("ffmpeg", LXFfmpeg.Find),
        Seen<LXHelmetCam>(),
        Seen<LXDroneFilm>(),
        Seen<LXPhone>(),
        Seen<LXNvg>(),
        ("film set", LXCine.Boot),
        ("capture", LXCapture.Boot),
        ("weather shots", LXWeatherShots.Boot),
        ("strike drone test", LXGerbera.Boot),
        ("map export", LXMapExport.Boot),
        ("test player", LXTestClient.Boot),
        ("server", LXServer.Boot),
    ]);

    /// <summary>Servers have it too.</summary>
    static (string, Action) Everywhere<T>() where T : Component, new() => (typeof(T).Name, () => World.Begin<T>());

    /// <summary>Only where somebody sees and hears it.</summary>
    static (string, Action) Seen<T>() where T : Component, new() => (typeof(T).Name, static () =>
    {
        if (!Engine.Headless) World.Begin<T>();
    });

    /// <summary>Only where somebody plays: in a film it would be in the way.</summary>
    static (string, Action) Played<T>() where T : Component, new() => LXCine.On ? (typeof(T).Name, static () => { }) : Seen<T>();
}
