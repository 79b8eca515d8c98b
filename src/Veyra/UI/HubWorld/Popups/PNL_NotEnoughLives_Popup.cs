using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Localisation;
using Larkspur.UIPanels;
using Veyra.Core;
using Veyra.Events;
using Veyra.LiveEvents;
using Veyra.Match3;
using Veyra.Server;

namespace Veyra.UI;

/// <summary>The player's hearts, the time until the next one, and an offer to refill them.</summary>
public sealed class PNL_NotEnoughLives_Popup : UIPanel_Popup
{
    const float RefilledSeconds = 0.7f, TurnsEvery = 4, TurnSeconds = 0.5f;

    static readonly LocID fullTitle = -1690624383, fullBody = 1858593812, refillBody = -807127897;
    static readonly LocID emptyTitle = "Lives_NoneTitle", emptyBody = "Lives_NoneBody";
    static readonly LocID endlessBody = "Lives_EndlessBody", countText = "Lives_Count";

    [Authored] UILocLabelBase title = null!, body = null!, currentLives = null!;
    [Authored] HeartRow hearts = null!;
    [Authored] Label livesTimer = null!;
    [Authored] Transform hourglass = null!;
    [Authored] PriceTag refillButton = null!;

    /// <summary>Shown only while hearts are missing, and only while none are.</summary>
    [Authored] SceneObject[] whileRecharging = [], whileFull = [];

    readonly PressGuard guard = new();
    int shownLives, shownSeconds;
    bool showsEndless;

    static UserLives Lives => ServerService.User.CoreData.Lives;

    public void UI_PurchaseRefillClicked() => guard.Run(Refill);

    public void UI_PlayOnClicked() => UI_CloseNotEnoughLives();

    public void UI_CloseNotEnoughLives() => guard.IfIdle(Close);

    protected override void OnTurnOn()
    {
        refillButton.Show(Currency.CoinTokensCode, LivesRefill.Cost);
        Draw();
    }

    protected override void Update()
    {
        if (guard.IsBusy || !ServerService.UserLoggedIn) return;
        if (Lives.CurrentLives != shownLives || Lives.HasInfiniteLives != showsEndless) Draw();
        if ((int)Lives.TimeUntilRecharge.TotalSeconds != shownSeconds) DrawTime();
        float turned = Math.Min((float)(Clock.UnscaledTime % TurnsEvery) / TurnSeconds, 1);
        hourglass.LocalAngles = new(0, 0, 180 * (1 - turned) * (1 - turned));
    }

    void Draw()
    {
        (shownLives, showsEndless) = (Lives.CurrentLives, Lives.HasInfiniteLives);
        bool isRecharging = Lives.Recharging && !showsEndless;
        title.Set(!isRecharging ? fullTitle : shownLives == 0 ? emptyTitle : LivesRefill.Title);
        body.Set(showsEndless ? endlessBody : !isRecharging ? fullBody : shownLives == 0 ? emptyBody : refillBody);
        if (showsEndless) currentLives.SetTextDirectly("∞");
        else currentLives.Set(countText, [$"{shownLives}", $"{UserLives.MaxRechargeableLives}"]);
        foreach (var part in whileRecharging) part.SetActive(isRecharging);
        foreach (var part in whileFull) part.SetActive(!isRecharging);
        DrawTime();
    }

    void DrawTime()
    {
        var left = Lives.TimeUntilRecharge;
        shownSeconds = (int)left.TotalSeconds;
        livesTimer.Text = TimeText.Minutes(left);
        float grown = 1 - (float)left.TotalSeconds / Math.Max(1, VeyraServerSettings.Settings.LivesSettings.RechargeTime);
        hearts.Show(shownLives + (Lives.Recharging ? Math.Min(grown, 0.99f) : 0), UserLives.MaxRechargeableLives, showsEndless);
    }

    async Task Refill()
    {
        if (!LivesRefill.IsAffordable)
        {
            UI_ClosePopup_Cancel();
            ReturnToMainMenu();
            LivesRefill.OpenStore();
            return;
        }
        if (!await LivesRefill.Ask()) return;
        int before = shownLives;
        if (!await LivesRefill.Buy()) return;
        Draw();
        hearts.PopIn(before);
        await Wait.Seconds(RefilledSeconds);
        Close();
        EventManager.Fire(this, new LivesRefilledEvent());
        bool hasLevel = HubPlayButton.HasLevelsLeft || Service.Get<EndlessModeService>().StartedEndlessMode;
        if (hasLevel && GameFSM.FSM.CurrentState?.Name is "HubWorld" or "TasksMenu") await GameFSM.FSM.ChangeStateAsync("Match3");
    }

    void Close()
    {
        UI_ClosePopup_Confirm();
        var hub = FSM_HubWorld.FSM;
        if (GameFSM.FSM.IsInState(hub) && hub.IsInState("OutOfLives") && hub.PreviousState?.Name == "EnvironmentCustomisation")
            hub.ChangeState("EnvironmentCustomisation");
        else ReturnToMainMenu();
    }

    static void ReturnToMainMenu()
    {
        var hub = FSM_HubWorld.FSM;
        if (GameFSM.FSM.IsInState(hub) && hub.CurrentState?.Name is not ("MainMenu" or "EnvironmentCustomisation"))
            hub.ChangeState("MainMenu");
    }
}

/// <summary>A row of hearts. The next one to come fills up faintly from below.</summary>
public sealed class HeartRow : Component
{
    const float LargestHeart = 148, ComingOpacity = 0.35f, PopSeconds = 0.25f, PopsApart = 0.09f;

    /// <summary>An empty heart. Its first child clips the full one.</summary>
    [Authored] SceneObject heartTemplate = null!;

    [Authored] SceneObject endless = null!;

    readonly List<SceneObject> hearts = [];

    public void Show(float filled, int of, bool isEndless)
    {
        while (hearts.Count < of) hearts.Add(heartTemplate.Instantiate(Object));
        endless.SetActive(isEndless);
        float size = Math.Min(LargestHeart, Object.Rect!.Size.X / Math.Max(1, of));
        for (int i = 0; i < hearts.Count; i++)
        {
            hearts[i].SetActive(!isEndless && i < of);
            hearts[i].Rect!.SizeDelta = new(size);
            var level = hearts[i].Transform.Children[0].Object.Rect!;
            level.AnchorMax = new(1, Math.Clamp(filled - i, 0, 1));
            var full = level.Children[0].Object;
            full.Rect!.SizeDelta = new(0, size);
            full.GetComponent<Image>()!.Color = Color.White.WithAlpha(filled >= i + 1 ? 1 : ComingOpacity);
        }
    }

    public void PopIn(int start)
    {
        for (int i = start; i < hearts.Count; i++)
        {
            hearts[i].Transform.LocalScale = new(0);
            hearts[i].Transform.TweenScale(1, PopSeconds).WithEase(Ease.OutBack).WithDelay((i - start) * PopsApart);
        }
    }
}

/// <summary>Buys all missing hearts at once, for credits.</summary>
static class LivesRefill
{
    public static readonly LocID Title = -115316637;

    static readonly LocID offerText = -1352297690;

    public static LocStruct Offer => new(offerText, [$"{UserLives.MaxRechargeableLives}", $"{Cost}"]);

    public static int Cost => VeyraServerSettings.Settings.LivesSettings.RechargeLivesCost;

    public static bool IsAffordable => ServerService.User.Currency.CanAfford(Cost, Currency.CoinTokensCode);

    /// <summary>Asks first, as the button may appear right under the click that found the player without hearts.</summary>
    public static async Task<bool> Ask()
    {
        var question = Service.Get<UIPanelService>().GetPopup(UIPopupIds.PopupYesNo).SetTitle(Title).SetBodyText(Offer);
        return await question.ShowPopupOnTopAsync() == UIPanel.PopupResult_Confirm;
    }

    /// <summary>Buys them, and makes the next level a little easier, as the player has paid to go on.</summary>
    /// <returns>Whether they were bought. If not, the player has been told.</returns>
    public static async Task<bool> Buy()
    {
        var refill = SafeServerCall.Create(() => ServerService.User.RunInventoryCoreDataUpdateServerScript("Entity-RechargeLives"))
            .OnFailureReFetchInventory().OnFailureReFetchUserData()
            .OnFailureCheckStillRequired(() => Task.FromResult(ServerService.User.CoreData.Lives.Recharging))
            .Execute();
        if (!await AsyncCall.TryOrSay(refill, "Till_SoldOut")) return false;
        Service.Get<Match3Service>().EnableEasyModeNextLevel();
        return true;
    }

    public static void OpenStore()
    {
        var store = Service.Get<UIPanelService>().Show(UIPanelIds.Store);
        EventManager.Fire(store, new NavigatedToStoreEvent { SourceScreen = "Recharge Lives" });
    }
}
