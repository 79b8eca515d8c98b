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

    public bool HasCompletedFTUE(FTUESectionId _ftueSectionId) => ftueService.HasCompletedFTUE(_ftueSectionId);

    public Task RunFTUE(FTUESectionId _ftueSectionId, bool _runIfAlreadyComplete, bool _saveCoreDataOnCompete) =>
        ftueService.RunFTUE(_ftueSectionId, _runIfAlreadyComplete, _saveCoreDataOnCompete);

    public void FirePrimaryFTUESectionEvent(PrimaryFTUESectionId _sectionId) =>
        EventManager.Fire(ftueService, new PrimaryFTUESectionEvent(_sectionId));

    public async Task ShowAppReviewPrompt()
    {
        if (!PromptReviewReadyToBeSeen) return;
        if (FeatureToggles.PrewarmRatingEnabled) await Service.Get<UIPanelService>().GetPanel(UIPopupIds.ReviewPrewarmer).ShowPopupAsync();
        else Service.Get<AppReviewService>().PromptAppReview();
        AppReviewService.NextLevelToOpenReviewPrompt = ServerService.User.CoreData.Match3Level + LevelsBetweenReviewPrompts;
    }
}
