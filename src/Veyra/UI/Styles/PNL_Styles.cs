using System.Runtime.CompilerServices;
using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Localisation;
using Veyra.CharacterCreator;
using Veyra.Core;
using Veyra.EnvironmentCustomisation;
using Veyra.Events;
using Veyra.Server;
using static Veyra.CharacterCreator.CharacterCreatorGameSpecificConsts.StylesInfo;
using static Veyra.CharacterCreator.CustomisationSlotCategory;

namespace Veyra.UI;

/// <summary>The wardrobe. It opens on its collections, with the names and the choice of figure; a collection opens its tabs.</summary>
public sealed class PNL_Styles : PNL_StylesBase
{
    [Authored] SceneObject categoriesPanelHierarchyRef = null!, stylesExpandedPanelHierarchyRef = null!;
    [Authored] UILocLabelBase header = null!;
    [Authored] LocID title = new();
    [Authored] Dictionary<StyleCollectionType, LocID> styleSectionLocIdsDict = [];

    /// <summary>The open collection's picture, or the wardrobe's own.</summary>
    [Authored] Image stylesExpandedStyleTypeIconRef = null!;
    [Authored] Sprite icon = null!;
    [Authored] Dictionary<StyleCollectionType, Sprite> styleSectionIconsDict = [];

    List<StylesCategoryCollectionBtn> styleCategoryButtons = [];

    /// <summary>The collections that can be opened in this visit.</summary>
    StyleCollectionType stylesCollectionsUnlockedForView = (StyleCollectionType)(-1);

    bool IsCollectionOpen => stylesExpandedPanelHierarchyRef.ActiveSelf;

    public void ShowPanelWithAllStylesTypesAvailableForView() =>
        ShowPanelWithSpecificStyleTypesAvailableForView((StyleCollectionType)(-1));

    public void ShowPanelWithSpecificStyleTypesAvailableForView(StyleCollectionType types)
    {
        stylesCollectionsUnlockedForView = types;
        OfferCollections();
    }

    /// <summary>For testers: announces hair, shoes, noses and eyes as new on this device.</summary>
    public void DebugCreateNotifiers()
    {
        CustomisationSlotCategory[] slots = [Hair, ClothingShoes, Nose, Eyes];
        foreach (var (rig, slot) in CharacterCustomisationConsts.AllRigTypes.SelectMany(rig => slots.Select(slot => (rig, slot))))
            Styles.GetCategoryStyleData($"{rig}", $"{slot}").ForEach(style => style.NeedsNotificationMark = true);
    }

    public Task OnStylesCollectionBtnPressed(StylesCategoryCollectionBtn button)
    {
        if (IsCollectionOpen) return Task.CompletedTask;
        ShowView(isCollectionOpen: true);
        header.Set(Of(styleSectionLocIdsDict, "a Loc Id") ?? title);
        stylesExpandedStyleTypeIconRef.Sprite = Of(styleSectionIconsDict, "an icon") ?? icon;
        return ShowTabs(button.ApplicableStyles);

        T? Of<T>(Dictionary<StyleCollectionType, T> byCollection, string what,
            [CallerArgumentExpression(nameof(byCollection))] string field = "")
            where T : class
        {
            if (byCollection.TryGetValue(button.StyleType, out var found)) return found;
            EngineLog.Error($"{field} does not have {what} assigned for '{button.StyleType}'. Add one in {Name}'s template.", this);
            return null;
        }
    }

    /// <summary>One step back: from a collection to all of them, and from there home.</summary>
    public void UI_Back()
    {
        if (IsCollectionOpen) Press(ShowStylesCollectionPanel);
        else guard.Run(Leave);
    }

    protected override void OnInit_Validated()
    {
        styleCategoryButtons = GetComponentsInChildren<StylesCategoryCollectionBtn>(includeInactive: true);
        foreach (var type in styleCategoryButtons.CountBy(button => button.StyleType).Where(type => type.Value > 1))
            EngineLog.Error($"{nameof(StylesCategoryCollectionBtn)} with {type.Key} was found more than once. "
                + $"You should only have one Button per {nameof(StyleCollectionType)}.", this);
    }

    protected override void OnTurnOn()
    {
        ShowCollections();
        base.OnTurnOn();
        EventManager.Fire(this, new EnteredCustomisationEvent());
        var lessons = Service.Get<IFTUEService>();
        if (!lessons.HasCompletedFTUE(FTUESectionId.CharacterStyle))
            lessons.RunFTUE(FTUESectionId.CharacterStyle, runIfAlreadyCompleted: false, saveCoreDataOnComplete: true).Forget();
    }

    protected override void OnTurnOff()
    {
        base.OnTurnOff();
        stylesCollectionsUnlockedForView = (StyleCollectionType)(-1);
        EventManager.Fire(this, new ExitCustomisationEvent { ScreenTime = ScreenTime });
    }

    protected override void Update()
    {
        if (BackKey.Take()) UI_Back();
    }

    protected override Task RefreshStylePanel() => IsCollectionOpen ? base.RefreshStylePanel() : ShowStylesCollectionPanel();

    /// <summary>Keeps the name, and asks before replacing the face that the player has grown used to.</summary>
    protected override async Task Surprise()
    {
        var question = UIPanelService.GetPopup(UIPopupIds.PopupYesNo).SetTitle("Wardrobe_Dice").SetBodyText("Wardrobe_DiceAsks");
        if (await question.ShowPopupOnTopAsync() == PopupResult_Confirm) await base.Surprise();
    }

    Task ShowStylesCollectionPanel()
    {
        var undressing = ForceClothingToValidStateOrAskForPurchase();
        currentlySelectedSelectionTab = null;
        tabs.HideAll();
        ShowCollections();
        MoveCharacter(layout.wholeFigure);
        return undressing;
    }

    void ShowCollections()
    {
        ShowView(isCollectionOpen: false);
        header.Set(title);
        stylesExpandedStyleTypeIconRef.Sprite = icon;
        OfferCollections();
    }

    void OfferCollections()
    {
        foreach (var button in styleCategoryButtons)
            button.Show(this, stylesCollectionsUnlockedForView.HasFlag(button.StyleType) ? GetApplicableStyles(button.StyleType) : []);
    }

    void ShowView(bool isCollectionOpen)
    {
        stylesExpandedPanelHierarchyRef.SetActive(isCollectionOpen);
        categoriesPanelHierarchyRef.SetActive(!isCollectionOpen);
    }

    /// <summary>The player is home at once, and may even come back, while the saves are still in progress.</summary>
    async Task Leave()
    {
        bool mayLeave = names.Check();
        Save(mayLeave).Forget();
        if (!mayLeave) return;
        EventManager.Fire(this, new UIButtonClickedEvent { ScreenName = ScreenName, ButtonId = "closeButton" });
        Service.Get<IEnvironmentService>().ToggleCharacterVisible(true);
        await Wait.NextFrame();     // gives home a frame of its own
        await GameFSM.FSM.ChangeStateAsync("HubWorld");
    }

    async Task Save(bool withName)
    {
        var user = ServerService.User;
        user.EnableCachingSaveObjectVersions();
        try { await Task.WhenAll(CloseStylesPanel(), withName ? names.TrySaveCharacterName() : Task.CompletedTask); }
        finally { user.ClearSaveObjectVersionsCache(); }
    }
}
