using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Localisation;
using Veyra.Core;
using Veyra.Events;
using Veyra.Framework;

namespace Veyra.Tests.Framework;

public sealed class StartDownloadTests : PlayedGameTest
{
    [Theory]
    [InlineData(true, "Download interrupted")]
    [InlineData(false, "Error Downloading Content")]
    public void A_failed_start_download_asks_to_try_again_even_before_texts_are_loaded(bool hasTexts, string title)
    {
        StartGame();
        typeof(LocalisationService)
            .GetProperty(nameof(LocalisationService.LocalisationInitialised))!.SetValue(Service.Get<LocalisationService>(), hasTexts);
        var told = new List<string>();
        EventManager.Listen<RemoteAssetDownloadStartEvent>((_, _) => told.Add("start"));
        EventManager.Listen<RemoteAssetDownloadCompleteEvent>(
            (_, record) => told.Add(record.InitTime > 0 ? "complete" : "complete in no time"));
        ContentCatalogue.Open("https://localhost:1/content", AppFolders.Cache, GameContent.Folder);
        var download = Service.Get<VeyraRemoteAssetsService>().InitEssentials();
        StepUntilReal(() => Panels.PanelIsActive(UIPopupIds.PopupErrorRetry));
        Settle();
        Assert.Single(Texts(title));
        Assert.Empty(Texts("Not now"));
        ContentCatalogue.Open(GameContent.Folder);
        Click("Try again");
        StepUntil(() => download.IsCompleted);
        Assert.Equal(["start", "complete"], told);
    }
}
