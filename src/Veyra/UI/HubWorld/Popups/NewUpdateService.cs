using Larkspur.GameFramework;
using Larkspur.UIPanels;
using Larkspur.Versioning;
using Veyra.Core;
using Veyra.Scripts;
using Veyra.Server;
using Version = Larkspur.Server.Version;

namespace Veyra.UI;

/// <summary>Tells established players what is new in a version, once per device.</summary>
public sealed class NewUpdateService : IService
{
    const string ShownKey = "_NewUpdateShown", NoneShown = "1.0.0";
    const int LastLevelWithoutNews = 12;

    public static Version NewUpdateVersion => new(string.IsNullOrWhiteSpace(Settings.UpdateVersion) ? NoneShown : Settings.UpdateVersion);

    public static bool PlayerHasUpdatedAppClient => new Version(CurrentBundleVersion.Version) >= NewUpdateVersion;

    public static bool ShouldShowNewUpdatePopup => PlayerHasUpdatedAppClient
        && ServerService.User.CurrentMatch3Level > LastLevelWithoutNews
        && !Service.Get<IFTUEService>().FTUEActive
        && Settings.UpdateDescLocId is { locId: not 0 }
        && new Version(Preferences.GetText(ShownKey, NoneShown)) < NewUpdateVersion
        && EmbeddedScriptService.ExecuteCustom<bool>("NewUpdatePopupEnabled");

    static NewUpdateSettings Settings => VeyraServerSettings.Settings.NewUpdateSettings;

    public static Task<string> ShowNewUpdatePopup()
    {
        if (!ShouldShowNewUpdatePopup)
            throw new InvalidOperationException("Attempt to show new update popup but ShouldShowNewUpdatePopup is false");
        Preferences.SetText(ShownKey, NewUpdateVersion.ToString());
        Preferences.Save();
        return Service.Get<UIPanelService>().GetPopup(UIPopupIds.NewUpdate).SetBodyText(Settings.UpdateDescLocId!).ShowPopupAsync();
    }
}
