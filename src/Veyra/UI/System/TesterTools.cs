using Larkspur.GameFramework;
using Larkspur.UIPanels;
using Larkspur.Versioning;
using Veyra.Core;
using Veyra.Server;
using Veyra.Tutorial;

namespace Veyra.UI;

/// <summary>Lists all remote config values after its tap code. It changes none.</summary>
public sealed class RemoteConfigDebugMenu : Component
{
    [Authored] bool[] shareDebugLogInputPattern = [];
    [Authored] SceneObject menu = null!;
    [Authored] Label entries = null!;

    readonly TapCode code = new();

    public void UI_Close() => menu.SetActive(false);

    protected override void Update()
    {
        if (!TapCode.AreToolsAllowed) Destroy(this);
        else if (code.WasEntered(shareDebugLogInputPattern)) Open();
    }

    void Open()
    {
        var lines = Service.Get<IRemoteConfigService>().ConfigValues.Select(entry => $"{entry.Key} : {entry.Value}");
        entries.Text = string.Join('\n', lines.Prepend("###### Remote Config ######"));
        menu.SetActive(true);
    }
}

/// <summary>
/// After its tap code, one more press chooses the tutorial: the alternative one if held on the left half, the usual one on the right.
/// </summary>
public sealed class AltFTUEDebugToggler : Component
{
    const int FlashMilliseconds = 1000;

    [Authored] bool[] shareDebugLogInputPattern = [];

    readonly TapCode code = new();

    protected override void Update()
    {
        if (!code.WasEntered(shareDebugLogInputPattern, endsAnywhere: true)) return;
        Service.Get<FTUEService>().ToggleForceAltFTUE(TapCode.IsPointerOnLeftHalf);
        FlashScreen(TapCode.IsPointerOnLeftHalf).Forget();
    }

    async Task FlashScreen(bool altFTUEEnabled)
    {
        var flash = new SceneObject("flash", Object, isInterface: true);
        flash.Rect!.Fill();
        flash.AddComponent<Image>().Color = altFTUEEnabled ? Color.White : Color.Black;
        await Wait.Milliseconds(FlashMilliseconds, Lifetime);
        Destroy(flash);
    }
}

/// <summary>
/// Covers the whole game invisibly while the settings allow debug tools, and contains the tools that wait for a tap code.
/// </summary>
public sealed class PNL_TesterTools : UIPanel
{
    protected override void OnInit()
    {
        if (!TapCode.AreToolsAllowed) return;
        UIPanelService.Show(PanelId).Locked = true;     // modes hide all panels as they change
    }
}

/// <summary>Removes its object from production builds.</summary>
public class HideInProduction : Component
{
    /// <summary>Keeps it for developers, while the debug tools are on.</summary>
    public bool AllowForDevUsers;

    protected override void OnEnable()
    {
        if (CurrentBundleVersion.IsDebugBuild) return;
        if (AllowForDevUsers && VeyraServerSettings.Settings.DebugToolsEnabled && ServerService.User.IsDevUser) return;
        Destroy(Object);
    }
}

/// <summary>Mark controls of debug panels, which players never get.</summary>
public sealed class UI_ABGroupDebugDropdown : HideInProduction;

/// <inheritdoc cref="UI_ABGroupDebugDropdown"/>
public sealed class UI_TaskDebugDropdown : HideInProduction;
