using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.UIPanels;
using Veyra.Core;
using Veyra.Events;
using Veyra.Match3;
using Veyra.Scripts;
using Veyra.Server;

namespace Veyra.UI;

/// <summary>
/// The purses along the top edge. The screen decides which are shown, and a panel that opens over it borrows them. They show the
/// player's balance, less the <see cref="MoneyOnItsWay"/>.
/// </summary>
public sealed class PNL_Currency : UIPanel_Validated
{
    public readonly record struct CurrencySettings(bool Coins, bool CoinTokens, bool Stars, bool Lives, bool Medals, bool PlusIconsShowing);

    sealed record Loan(UIPanel Borrower, CurrencySettings Settings, bool LeavesCornerFree);

    const string MedalsCode = "ME", HomeScreen = "homeScreen";

    /// <summary>Just above the canvas of popups.</summary>
    const int OrderAbovePopups = 150;

    [Authored] SceneObject livesContainer = null!, starsContainer = null!, coinsContainer = null!;
    [Authored] SceneObject coinTokensContainer = null!, medalsContainer = null!;
    [Authored] Label starsText = null!, coinsText = null!, coinTokensText = null!;
    [Authored] Label medalsText = null!, heartsText = null!, heartsTimer = null!;
    [Authored] RectTransform coinsIcon = null!, coinTokensIcon = null!;
    [Authored] SceneObject coinsIconPlusIcon = null!, coinsTokensIconPlusIcon = null!, heartsFull = null!;
    [Authored] Button settingsBtn = null!;
    [Authored] SceneObject settingsNotifier = null!;
    [Authored] Button coinsBtn = null!, coinTokensBtn = null!, hearthBtn = null!;
    [Authored] SceneObject corner = null!;
    [Authored] Image heartsIcon = null!;
    [Authored] Sprite infiniteHeartsIcon = null!;

    /// <summary>The last one decides; without any, the screen does.</summary>
    readonly List<Loan> loans = [];

    CurrencySettings screenSettings;
    bool screenHasSettingsButton, isShownForLoansAlone;
    Sprite? defaultHeartsIcon;
    Canvas? canvas;
    bool autoRefreshEnabled = true, liesAbovePopup;

    /// <summary>What the hearts show, to skip updates that change nothing.</summary>
    (int Lives, long Seconds, bool IsEndless)? shownLives;

    /// <summary>The settings in force.</summary>
    public static CurrencySettings Settings => Instance.loans is [.., var last] ? last.Settings : Instance.screenSettings;

    public static bool IsInMainHub => GameFSM.FSM.CurrentStatePath == "HubWorld.MainMenu";
    public static bool IsInDecorationScreen => GameFSM.FSM.CurrentStatePath == "HubWorld.EnvironmentCustomisation";
    public static bool IsInStyleScreen => GameFSM.FSM.IsInState("Style");

    public static PNL_Currency Instance => Service.Get<UIPanelService>().GetPanel<PNL_Currency>(UIPanelIds.Currency);

    public Label CoinsLabel => coinsText;
    public Label CoinTokensLabel => coinTokensText;
    public Label StarsLabel => starsText;
    public SceneObject CoinsContainer => coinsContainer;
    public SceneObject CoinTokensContainer => coinTokensContainer;
    public SceneObject StarsContainer => starsContainer;
    public SceneObject LivesContainer => livesContainer;
    public SceneObject MeldalsContainer => medalsContainer;
    public RectTransform CoinsIcon => coinsIcon;
    public RectTransform CoinTokensIcon => coinTokensIcon;

    public bool ShowsSettingsButton => settingsBtn.Object.ActiveSelf;

    static bool LeadsToHearts => IsInMainHub || IsInDecorationScreen;

    static bool LeadsToStore => IsInMainHub || IsInDecorationScreen || IsInStyleScreen || IsSoldInLevel;

    /// <summary>Around a level, boosters and continues are for sale wherever the purses show their plus.</summary>
    static bool IsSoldInLevel => GameFSM.FSM.IsInState("Match3") && Settings.PlusIconsShowing;

    /// <summary>The purses may stay bright above it, but hearts and settings don't respond until it is answered.</summary>
    bool IsPopupOpen => ModalPanel.Top?.CanvasOrder > SortingOrder;

    bool IsStoreOpen => UIPanelService.PanelIsActive(UIPanelIds.Store);

    public static void ToggleVisibleCurrencies(
        bool coins, bool coinTokens, bool stars, bool lives, bool medals, bool plusIconsShowing) =>
        ToggleVisibleCurrencies(new CurrencySettings(coins, coinTokens, stars, lives, medals, plusIconsShowing));

    /// <summary>Sets what the screen shows. While the purses are borrowed, this waits for their return.</summary>
    public static void ToggleVisibleCurrencies(CurrencySettings settings)
    {
        Instance.screenSettings = settings;
        Instance.Apply();
    }

    /// <summary>
    /// Shows these purses, and no settings button, until the borrower is hidden. Then the other panels and the screen decide again, in
    /// whatever order they opened and closed.
    /// </summary>
    /// <param name="leavesCornerFree">Moves them aside for the close button of a panel that fills the window.</param>
    public static void Borrow(UIPanel borrower, CurrencySettings settings, bool leavesCornerFree = false) =>
        Instance.Lend(new(borrower, settings, leavesCornerFree));

    public static void ShowAllCurrencies() => ToggleVisibleCurrencies(true, true, true, true, medals: false, plusIconsShowing: true);

    public static void HideAllCurrencies() => ToggleVisibleCurrencies(default(CurrencySettings) with { PlusIconsShowing = true });

    /// <summary>Leaves <see cref="Settings"/> as they are.</summary>
    public static void ToggleVisibleCurrency(string currencyCode, bool visible)
    {
        Instance.GetCurrencyContainer(currencyCode).SetActive(visible);
        Instance.HideWhatIsNotAvailable();
    }

    public static void SetCurrencyAmount(string currencyCode, int amount) => GetCurrencyLabel(currencyCode).Text = $"{amount}";

    /// <summary>False freezes the amounts, whatever happens to the player's record.</summary>
    public static void ToggleAutoRefreshEnabled(bool enabled) => Instance.autoRefreshEnabled = enabled;

    public static void Refresh() => Instance.RefreshUI();

    public static void SetSettingsButtonVisibility(bool visible)
    {
        Instance.screenHasSettingsButton = visible;
        Instance.ShowSettingsButton();
        Instance.settingsNotifier.SetActive(EmbeddedScriptService.ExecuteCustom<bool>("SettingsNotifierEnabled"));
    }

    public static Label GetCurrencyLabel(string currencyCode) => currencyCode switch
    {
        Currency.CoinsCode => Instance.coinsText,
        Currency.CoinTokensCode => Instance.coinTokensText,
        Currency.StarsCode => Instance.starsText,
        MedalsCode => Instance.medalsText,
        _ => throw Unrecognised(currencyCode),
    };

    /// <summary>A purse. It is positioned at its icon, for things to fly to.</summary>
    public SceneObject GetCurrencyContainer(string currencyCode) => currencyCode switch
    {
        Currency.CoinsCode => coinsContainer,
        Currency.CoinTokensCode => coinTokensContainer,
        Currency.StarsCode => starsContainer,
        _ => throw Unrecognised(currencyCode),
    };

    public void UI_HeartsButtonClicked()
    {
        if (!LeadsToHearts || IsPopupOpen) return;
        TellOfClick(HomeScreen, "home_livesButton");
        UIPanelService.GetPanel(UIPopupIds.PopupNotEnoughLives).ShowPopupOnTop();
    }

    public void UI_CurrencyButtonClicked()
    {
        if (!LeadsToStore || IsStoreOpen) return;
        UIPanelService.Show(UIPanelIds.Store);
        string screen = IsInDecorationScreen ? "decorationScreen" : IsInStyleScreen ? "style" : IsInMainHub ? HomeScreen : "level";
        TellOfClick(screen, "home_currencyButton");
        EventManager.Fire(this, new NavigatedToStoreEvent { SourceScreen = "HubWorld Header" });
    }

    public void UI_SettingsButtonClicked()
    {
        if (IsPopupOpen) return;
        TellOfClick(HomeScreen, "home_settings");
        settingsNotifier.SetActive(false);
        UIPanelService.Show(UIPanelIds.Settings);
    }

    protected override void OnInit_Validated()
    {
        EventManager.Listen<UserDataUpdatedEvent>(RefreshUI, this);
        MoneyOnItsWay.Landed += RefreshUI;
        (defaultHeartsIcon, canvas) = (heartsIcon.Sprite, GetComponentInParent<Canvas>(includeInactive: true));
    }

    protected override void OnDestroy()
    {
        MoneyOnItsWay.Landed -= RefreshUI;
        base.OnDestroy();
    }

    protected override void OnTurnOn()
    {
        (screenHasSettingsButton, isShownForLoansAlone, autoRefreshEnabled) = (false, false, true);
        ShowSettingsButton();
        RefreshUI();
    }

    protected override void LateUpdate()
    {
        if (livesContainer.ActiveInHierarchy && ServerService.UserLoggedIn) RefreshLives();
        bool isAbove = ModalPanel.Top is { showsPurses: true };
        if (canvas != null) canvas.SortingOrder = isAbove ? OrderAbovePopups : SortingOrder;
        if (isAbove == liesAbovePopup) return;
        liesAbovePopup = isAbove;
        ShowWhatWaits();
    }

    static InvalidOperationException Unrecognised(string code) => new($"Unrecognised currency code: {code}");

    void TellOfClick(string screen, string button) =>
        EventManager.Fire(this, new UIButtonClickedEvent { ScreenName = screen, ButtonId = button });

    void Lend(Loan loan)
    {
        if (loans.RemoveAll(earlier => earlier.Borrower == loan.Borrower) == 0) loan.Borrower.OnPanelHidden.AddListener(TakeBack);
        loans.Add(loan);
        if (!UIPanelService.ActivePanels.Contains(PanelId))
        {
            UIPanelService.Show(PanelId);
            isShownForLoansAlone = true;
        }
        Apply();

        void TakeBack()
        {
            loan.Borrower.OnPanelHidden.RemoveListener(TakeBack);
            loans.RemoveAll(over => over.Borrower == loan.Borrower);
            if (loans.Count == 0 && isShownForLoansAlone) UIPanelService.Hide(PanelId);
            Apply();
        }
    }

    void ShowSettingsButton() => settingsBtn.Object.SetActive(screenHasSettingsButton && loans.Count == 0);

    void Apply()
    {
        var settings = Settings;
        corner.SetActive(loans is [.., { LeavesCornerFree: true }]);
        ShowSettingsButton();
        coinsContainer.SetActive(settings.Coins);
        coinTokensContainer.SetActive(settings.CoinTokens);
        starsContainer.SetActive(settings.Stars);
        livesContainer.SetActive(settings.Lives);
        medalsContainer.SetActive(settings.Medals);
        coinsBtn.Interactable = coinTokensBtn.Interactable = LeadsToStore;
        coinsIconPlusIcon.SetActive(settings.PlusIconsShowing && LeadsToStore);
        coinsTokensIconPlusIcon.SetActive(settings.PlusIconsShowing && LeadsToStore);
        ShowWhatWaits();
        HideWhatIsNotAvailable();
    }

    void ShowWhatWaits()
    {
        settingsBtn.Interactable = !liesAbovePopup;
        hearthBtn.Interactable = LeadsToHearts && !liesAbovePopup;
    }

    void HideWhatIsNotAvailable()
    {
        if (EmbeddedScriptService.ExecuteCustom<bool>("CurrencyHUDAvailable")) return;
        coinsContainer.SetActive(false);
        coinTokensContainer.SetActive(false);
    }

    void RefreshUI()
    {
        if (!autoRefreshEnabled || !ServerService.UserLoggedIn) return;
        var user = ServerService.User;
        Show(Currency.StarsCode, user.Currency.Stars);
        Show(Currency.CoinsCode, user.Currency.Coins);
        Show(Currency.CoinTokensCode, Service.Get<Match3Service>().SpendableCredits);
        medalsText.Text = $"{user.CoreData.CompetitionPoints}";
        RefreshLives();

        // Money on its way can already be spent, so the difference may be negative.
        void Show(string code, int owned) => SetCurrencyAmount(code, Math.Max(0, owned - MoneyOnItsWay.Sum(code)));
    }

    void RefreshLives()
    {
        var lives = ServerService.User.CoreData.Lives;
        var endlessFor = lives.InfiniteLivesTimeRemaining;
        bool isEndless = endlessFor > TimeSpan.Zero, counts = isEndless || lives.Recharging;
        var time = isEndless ? endlessFor : counts ? lives.TimeUntilRecharge : TimeSpan.Zero;
        var state = (lives.CurrentLives, counts ? (long)time.TotalSeconds : -1, isEndless);
        if (shownLives == state) return;
        shownLives = state;
        heartsIcon.Sprite = isEndless ? infiniteHeartsIcon : defaultHeartsIcon;
        heartsText.Text = isEndless ? "" : $"{lives.CurrentLives}";
        heartsTimer.Text = isEndless ? TimeText.Shortest(time) : counts ? TimeText.Minutes(time) : "";
        heartsFull.SetActive(!counts);
    }
}

/// <summary>One purse within a screen.</summary>
public sealed class CurrencyHudElement : Component
{
    [Authored] Image currencyIcon = null!;
    [Authored] Label currencyTextRef = null!;
    string? displayedCurrencyCode;

    public bool IsActive => Object.ActiveSelf;

    /// <summary>Shows the player's balance, and keeps it up to date.</summary>
    public void Show(string currencyCode)
    {
        Show(currencyCode, ServerService.User.Currency.GetCurrencyAmount(currencyCode));
        EventManager.Listen<UserDataUpdatedEvent>(Follow);
    }

    public void Show(string currencyCode, int currencyAmount)
    {
        displayedCurrencyCode = currencyCode;
        Object.SetActive(true);
        currencyIcon.Sprite = Service.Get<UIIconService>().GetCurrencyIcon(currencyCode);
        currencyTextRef.Text = $"{currencyAmount}";
    }

    public void Hide() => Object.SetActive(false);

    protected override void OnDisable() => EventManager.RemoveListener<UserDataUpdatedEvent>(Follow);

    void Follow(object sender, UserDataUpdatedEvent updated) => Show(displayedCurrencyCode!);
}
