using System.Collections;

namespace Lorvex;

/// <summary>
/// The ways into the bunker and out of it. Home is a battle like any other, hosted on this machine; whoever leaves it, or any battle, comes
/// through the menu's scene, which sends him on. He never ends before a black screen: where the way is barred, the menu appears.
/// </summary>
public sealed partial class LXBunker
{
    /// <summary>Where to go from the menu's scene. None: home.</summary>
    public enum Page { None, Online, Offline, Menu, Visit }

    /// <summary>Whoever begins with these wants the menu, or a battle at once.</summary>
    static readonly string[] withoutHome = ["-testclient", "-lxshots", "-lxserver", "-lxcapture", "-offlinetest", "-exportmap"];

    public static Page MenuPage { get; set; }

    /// <summary>He left on purpose: he isn't sent home again before his next battle.</summary>
    static bool stayInMenu;

    sealed partial class Memory
    {
        public Node? HiddenMenu;
    }

    /// <summary>The menu while somebody is on his way through it.</summary>
    public static Node? HiddenMenu
    {
        get => Now.HiddenMenu;
        set => Now.HiddenMenu = value;
    }

    /// <summary>Whose bunker he wants to visit.</summary>
    static string friend = "";

    public static void Boot()
    {
        if (Engine.Headless || inst) return;
        World.Begin<LXBunker>();
        Scenes.Loaded += static scene => stayInMenu &= scene != LXScenes.BattleScene;
        PrepareShots();
        // while the splash is shown
        if (Enabled) Task.Run(Read);
    }

    /// <summary>There can be a home on this machine.</summary>
    public static new bool Enabled => !Engine.Headless && !LXCine.On && (shotFolder != null
        || Prefs.GetInt("lx.bunker", 1) != 0 && !withoutHome.Any(Switches.Has));

    /// <summary>Goes home. False when there is none to go to.</summary>
    public static bool StartHome()
    {
        if (!Enabled || LXNet.Active) return false;
        if (!LXNet.HostBunker(LXSocial.AnyName, Side))
        {
            Log.Warn($"[LX] bunker : impossible d'ouvrir la session ({LXNet.Status})");
            return false;
        }
        LXKit.Send(LXKit.Chosen(Side));
        Log.Info($"[LX] bunker : entrée ({LXFactions.TeamNames[Side]})");
        return true;
    }

    // ---- through the menu's scene ----

    /// <summary>He won't stay in the menu: it isn't shown to him.</summary>
    public static bool RoutePending => MenuPage == Page.None ? !stayInMenu && Enabled : MenuPage != Page.Menu;

    internal static IEnumerator Route()
    {
        yield return null;
        yield return null;
        if (MenuPage == Page.None) RouteFromMenu();
        else OpenRequestedPage();
    }

    public static bool RouteFromMenu()
    {
        if (MenuPage == Page.None && !stayInMenu && StartHome()) return true;
        ShowMenu();
        return false;
    }

    public static void OpenRequestedPage()
    {
        var page = MenuPage;
        MenuPage = Page.None;
        if (page == Page.Online) LXMultiplayer.Open();
        else if (page == Page.Offline) LXMultiplayer.OpenOffline();
        else if (page == Page.Visit)
        {
            if (LXSocial.LeaderBunkerOpen) EnterFriend();
            // his door was shut meanwhile
            else
            {
                stayInMenu = false;
                if (StartHome()) return;
            }
        }
        ShowMenu();
    }

    /// <summary>What becomes of it one reads in the lobby, which lies over the menu.</summary>
    static void EnterFriend()
    {
        LXMultiplayer.Open();
        LXNet.JoinRelay(LXSocial.PlayName, LXAccount.Device, friend);
    }

    public static void ShowMenu()
    {
        if (HiddenMenu) HiddenMenu.Active = true;
        HiddenMenu = null;
    }

    // ---- out of the bunker, and back ----

    public static void Leave(Page page)
    {
        if (LXLoader.Busy) return;
        Log.Info($"[LX] bunker : sortie vers {page}");
        GoThrough(page == Page.None ? Page.Menu : page);
    }

    /// <summary>Into a friend's bunker, by his player id, wherever he is now.</summary>
    public static void Visit(string leader)
    {
        if (LXLoader.Busy) return;
        friend = leader;
        Log.Info("[LX] bunker : vers le bunker du chef de groupe");
        GoThrough(Page.Visit);
    }

    static void GoThrough(Page page)
    {
        MenuPage = page;
        stayInMenu = true;
        exitPanel.Close();
        if (LXBattle.Instance is { } battle && battle) battle.Get<LXGameState>()?.Resume();
        LXNet.Leave("");
        // from a lobby no scene is left that would lead on
        if (Scenes.Current.Name == LXScenes.MenuScene && !LXLoader.Busy) OpenRequestedPage();
    }

    public static void BackHome()
    {
        MenuPage = Page.None;
        stayInMenu = false;
        if (LXSocial.LeaderBunkerOpen && !LXNet.Active)
        {
            LXSocial.EnterLeaderBunker();
            return;
        }
        if (LXNet.Active) LXNet.Leave("");
        if (!StartHome()) Log.Warn("[LX] bunker : retour impossible");
    }
}
