using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Localisation;
using Larkspur.UIPanels;
using Veyra.Events;
using Veyra.Server;

namespace Veyra.UI;

/// <summary>Offers to refill all hearts, and then starts the next level.</summary>
public sealed class PNL_Popup_RechargeLives : UIPanel_Popup
{
    readonly PressGuard guard = new();

    public void UI_RechargeLives() => guard.Run(async () =>
    {
        if (!LivesRefill.IsAffordable)
        {
            UI_ClosePopup_Cancel();
            LivesRefill.OpenStore();
            return;
        }
        if (!await LivesRefill.Buy()) return;
        FSM_HubWorld.FSM.ChangeState("MainMenu");
        EventManager.Fire(this, new LivesRefilledEvent());
        EventManager.Fire(this, new StartNextLevel());
    });

    public void UI_CancelRechargeLives()
    {
        if (!guard.IsBusy) FSM_HubWorld.FSM.ChangeState("MainMenu");
    }

    protected override void OnTurnOn() => ShowPrice();

    /// <summary>Puts the price back, which a request without its own text would erase.</summary>
    protected override void ApplyPopupSettings(PopupSettings settings)
    {
        base.ApplyPopupSettings(settings);
        ShowPrice();
    }

    void ShowPrice() => PopupBody?.Set(LivesRefill.Offer);
}

/// <summary>Says that the player is short of stars or coins, and leads to where they are won.</summary>
public sealed class PNL_NotEnoughMatch3Currency_Popup : UIPanel_Popup
{
    readonly PressGuard guard = new();

    public void UI_PlayOnClicked() => guard.Run(async () =>
    {
        UI_ClosePopup_Confirm();
        await Wait.NextFrame();         // lets the caller close whatever the player was doing
        if (GameFSM.FSM.IsInState("Match3")) return;           // "Play" was pressed while this was still opening
        if (ServerService.User.CoreData.Lives.HasLives && HubPlayButton.HasLevelsLeft)
        {
            await GameFSM.FSM.ChangeStateAsync("Match3");
            return;
        }
        var hub = FSM_HubWorld.FSM;
        if (!GameFSM.FSM.IsInState(hub)) await GameFSM.FSM.ChangeStateAsync(hub);
        else if (!hub.IsInState("MainMenu")) await hub.ChangeStateAsync("MainMenu");
        PNL_Hub.PlayMatch3(this, allowEndless: true);         // says what is missing, hearts or levels, or opens the competition
    });
}

/// <summary>Names the rank at which something opens.</summary>
public sealed class PNL_Popup_LevelLocked : UIPanel_Popup
{
    const int OpensAtRank = 886963248;

    public void Setup(int rank) => SetBodyText(OpensAtRank, [$"{rank}"]);
}
