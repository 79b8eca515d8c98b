using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.UIPanels;
using Veyra.Core;
using Veyra.Events;
using Veyra.Scripts;
using Veyra.Server;
using Veyra.Services;

namespace Veyra.Tutorial;

public sealed class FTUEEmbeddedScriptInterface(FTUEService ftueService) : IEmbeddedScriptInterface
{
    const int LevelsBetweenReviewPrompts = 50;

    public string InterfaceName => "ftue";

    public bool FTUEEnabled => ftueService.FTUEEnabled;
    public bool FTUEActive => ftueService.FTUEActive;
    public bool PromptReviewReadyToBeSeen => AppReviewService.PromptReviewReadyToBeSeen;

    public bool HasCompletedFTUE(FTUESectionId ftueSectionId) => ftueService.HasCompletedFTUE(ftueSectionId);

    public Task RunFTUE(FTUESectionId ftueSectionId, bool runIfAlreadyComplete, bool saveCoreDataOnCompete) =>
        ftueService.RunFTUE(ftueSectionId, runIfAlreadyComplete, saveCoreDataOnCompete);

    public void FirePrimaryFTUESectionEvent(PrimaryFTUESectionId sectionId) =>
        EventManager.Fire(ftueService, new PrimaryFTUESectionEvent(sectionId));

    public async Task ShowAppReviewPrompt()
    {
        if (!PromptReviewReadyToBeSeen) return;
        if (FeatureToggles.PrewarmRatingEnabled) await Service.Get<UIPanelService>().GetPanel(UIPopupIds.ReviewPrewarmer).ShowPopupAsync();
        else Service.Get<AppReviewService>().PromptAppReview();
        AppReviewService.NextLevelToOpenReviewPrompt = ServerService.User.CoreData.Match3Level + LevelsBetweenReviewPrompts;
    }
}
