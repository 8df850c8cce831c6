namespace Lorvex.Tests;

public sealed class SettingsTests : InWorld
{
    [Fact]
    public void OneBadValueCostsThePlayerNoOther()
    {
        Prefs.SetFloat("lx2.volume", float.NaN);
        Prefs.SetString("lx2.sens", "fast");
        Prefs.SetFloat("lx2.aimsens", 0.7f);
        Prefs.SetInt("lx2.taim", 5);
        Prefs.SetFloat("lx2.fov", 100);
        Prefs.SetFloat("lx2.shake", 900);
        Prefs.SetInt("lx2.difficulty", -3);
        LXPrefs.Reload();
        // what no slider reaches was meant so
        Assert.Equal((900f, -3), (LXPrefs.CameraShake, LXPrefs.Difficulty));
        Assert.Equal((0.9f, 2.2f, 0.7f, true, 80f), (LXPrefs.Volume, LXPrefs.Sensitivity, LXPrefs.AimSensitivity,
            LXPrefs.ToggleAim, LXPrefs.FieldOfView));

        LXPrefs.Reset();
        Assert.Equal((1f, false), (LXPrefs.AimSensitivity, LXPrefs.ToggleAim));
        Assert.Equal((1f, 0, 80f), (Prefs.GetFloat("lx2.aimsens"), Prefs.GetInt("lx2.taim", 9), Prefs.GetFloat("lx2.fov")));
    }

    [Fact]
    public void WhoeverEndsTheGameOverTheSettingsKeepsWhatHeChanged()
    {
        LXSettings.Show();
        LXPrefs.Sensitivity = 3.5f;
        Scenes.Clear();
        Assert.Equal((3.5f, false), (Prefs.GetFloat("lx2.sens"), LXSettings.Open));
        LXPrefs.Reset();
    }
}
