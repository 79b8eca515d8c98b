using Larkspur.GameFramework;
using Larkspur.UIPanels;

namespace Veyra.Core;

// Calls that overlap share one loading sign: it goes when the last of them has ended.
public static partial class AsyncCall
{
    static readonly Dictionary<LoadingScreenType, int> LoadScreenCount = [];

    /// <summary>Shows the sign for as long as it isn't hidden as often as shown.</summary>
    public static void ShowLoadingScreen(LoadingScreenType _loadingScreenType)
    {
        if (Service.TryGet<UIPanelService>().OrNull() is not { } panels) return;
        LoadScreenCount[_loadingScreenType] = LoadScreenCount.GetValueOrDefault(_loadingScreenType) + 1;
        if (PanelOf(_loadingScreenType) is { } id) panels.Show(id);
    }

    public static void HideLoadingScreen(LoadingScreenType _loadingScreenType)
    {
        if (Service.TryGet<UIPanelService>().OrNull() is not { } panels) return;
        int left = LoadScreenCount[_loadingScreenType] = Math.Max(0, LoadScreenCount.GetValueOrDefault(_loadingScreenType) - 1);
        if (left == 0 && PanelOf(_loadingScreenType) is { } id) panels.Hide(id);
    }

    static PanelID? PanelOf(LoadingScreenType _loadingScreenType) => _loadingScreenType switch
    {
        LoadingScreenType.LoadingScreen => UIPanelIds.Loading,
        LoadingScreenType.UnobtrusiveLoadingIcon => UIPanelIds.UnobtrusiveLoadingIcon,
        _ => default(PanelID?),
    };
}
