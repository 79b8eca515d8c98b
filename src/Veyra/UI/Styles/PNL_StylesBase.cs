using System.Numerics;
using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Localisation;
using Veyra.CharacterCreator;
using Veyra.EnvironmentCustomisation;
using Veyra.Events;
using Veyra.Server;
using static Veyra.CharacterCreator.CharacterCreatorGameSpecificConsts.StylesInfo;
using static Veyra.CharacterCreator.GameSpecificJsonSaveDataClasses;
using static Veyra.CharacterCreator.JsonSaveDataClasses;
using StylesByTab = System.Collections.Generic.Dictionary<Veyra.CharacterCreator.CustomisationSlotCategory,
    System.Collections.Generic.Dictionary<string, System.Collections.Generic.List<Veyra.CharacterCreator.StyleData>>>;

namespace Veyra.UI;

/// <summary>
/// Base of the wardrobe and of character creation: the player on a pedestal, tabs, a grid of styles, swatches.
/// </summary>
public abstract partial class PNL_StylesBase : UIPanel_Validated
{
    /// <summary>The name of these screens in events.</summary>
    public const string ScreenName = "style";

    static readonly LocID NothingName = "#-350161964";

    /// <summary>Moved and scaled to frame the figure.</summary>
    [Authored] Transform characterContainer = null!;
    [Authored] CharacterSpot characterSpot = null!;
    [Authored] SceneObject characterLoadingWheel = null!;
    [Authored] protected StylesLayout layout = null!;

    [Authored] protected StylesBtnPool<StylesCategorySelectionTab> tabs = new();
    [Authored] StylesBtnPool<StylesItemBtn> items = new();
    [Authored] StylesBtnPool<StylesColourPresetBtn> colourPresets = new();
    [Authored] StylesBtnPool<StylesMaterialPresetBtn> materialPresets = new();
    [Authored] ScrollView grid = null!;
    [Authored] protected NameFields names = null!;
    [Authored] GenderButtons genderButtons = null!;

    /// <summary>While it is busy with a purchase, a change of figure or leaving, nothing else responds.</summary>
    protected readonly PressGuard guard = new();

    protected StylesCategorySelectionTab? currentlySelectedSelectionTab;

    /// <summary>In unscaled seconds.</summary>
    protected double openScreenTime;
    Tween moveTween, zoomTween;

    /// <summary>Null while the panel is off, and until the figure is dressed.</summary>
    public VeyraCharacterSkinHandler? CharacterModelRef => characterSpot.Character;

    public string RigId => CharacterModelRef?.CharacterSkinsSaveData.characterRigType ?? VeyraCharacterSkinHandler.PlayerCharacterRigTypeId;

    public NameFields Names => names;

    protected float ScreenTime => (float)(Clock.UnscaledTime - openScreenTime);

    protected static CharacterCustomisationService Styles => Service.Get<CharacterCustomisationService>();

    /// <summary>Runs a button's work, unless the panel is busy or has no figure yet.</summary>
    public void Press(Func<Task> work)
    {
        if (!guard.IsBusy && CharacterModelRef != null) work().Forget();
    }

    public Sprite? GetIconForCategory(CustomisationSlotCategory category) =>
        RigId == CharacterCustomisationConsts.Male && layout.menIconsDict.TryGetValue(category, out var ofMen)
            ? ofMen : layout.categoryIconsDict.GetValueOrDefault(category);

    /// <summary>A collection's styles, by tab and rig id. If a slot may be empty, the first style is the one that empties it.</summary>
    public StylesByTab GetApplicableStyles(StyleCollectionType collection)
    {
        List<StyleData> StylesOf(CustomisationSlotCategory[] tab, string rigId)
        {
            List<StyleData> styles = [.. tab.SelectMany(slot => Styles.GetCategoryStyleData(rigId, $"{slot}")).Where(CanShowSkinOption)];
            if (styles.Count > 0 && Styles.CharacterCustomisationConfig.GetCustomisationData(tab[0]).canBeRemoved)
                styles.Insert(0, Nothing(tab));
            return styles;
        }
        return (CustomisationCategoriesForStyleTypeCollection.GetValueOrDefault(collection) ?? []).ToDictionary(
            tab => tab[0], tab => CharacterCustomisationConsts.AllRigTypes.ToDictionary(rig => $"{rig}", rig => StylesOf(tab, $"{rig}")));
    }

    /// <summary>Fills the grid with a tab's styles. What was only tried on is taken off first.</summary>
    public async Task OnCategoryTabBtnPressed(StylesCategorySelectionTab tab)
    {
        if (tab == currentlySelectedSelectionTab || CharacterModelRef is not { } character) return;
        var undressing = ForceClothingToValidStateOrAskForPurchase();
        tabs.Select(currentlySelectedSelectionTab = tab);
        MoveCharacter(layout.ViewOf(tab.CustomisationCategory));
        ClearGrid();
        var ordered = tab.StylesData.OrderBy(style => !style.IsOwned()).ThenBy(style => style.IsLocked())
            .ThenBy(style => style.PurchaseCurrencyType == Currency.CoinTokensCode).ThenBy(style => style.PurchaseCost);
        foreach (var style in ordered)
        {
            var button = items.Take(this);
            button.Name = $"PF_Style_Element_{style.CatalogItem?.ItemId ?? style.StyleId}";
            button.Show(style);
        }
        LoadPictures(tab, character).Forget();
        grid.VerticalNormalizedPosition = 1;
        if (items.Shown.LastOrDefault(button => IsCharacterWearingStyle(button.StyleData.StyleInfo.styleSkinValues)) is { } worn)
        {
            grid.ScrollTo(worn.Object.Rect!);
            await OnStyleElementButtonPressed(worn, isNewCategory: true);
        }
        else ShowChoice();
        await undressing;
    }

    /// <summary>Loads them all at once instead of icon by icon, which also makes trying on instant.</summary>
    async Task LoadPictures(StylesCategorySelectionTab tab, VeyraCharacterSkinHandler character)
    {
        await Wait.NextFrame();     // gives the grid a frame of its own
        if (tab != currentlySelectedSelectionTab || character != CharacterModelRef) return;
        await character.LoadRequiredTextures(character.GetRequiredTextureIds(tab.StylesData.Select(style => style.StyleId)));
    }

    /// <summary>Whether this screen offers a style. Only styles that the game shows at all are checked.</summary>
    protected virtual bool CanShowSkinOption(StyleData style) => true;

    /// <summary>Refreshes everything for the current figure.</summary>
    protected virtual Task RefreshStylePanel()
    {
        var tab = currentlySelectedSelectionTab;
        currentlySelectedSelectionTab = null;
        return tab is null ? Task.CompletedTask : OnCategoryTabBtnPressed(tab);
    }

    /// <summary>Shows a tab for each entry that has styles, and opens one.</summary>
    protected Task ShowTabs(StylesByTab stylesByTab, CustomisationSlotCategory? wanted = null)
    {
        var undressing = ForceClothingToValidStateOrAskForPurchase();
        tabs.HideAll();
        currentlySelectedSelectionTab = null;
        foreach (var (category, perRig) in stylesByTab.Where(tab => tab.Value.GetValueOrDefault(RigId)?.Count > 0))
            tabs.Take(this).Show(category, perRig);
        var first = tabs.Shown.FirstOrDefault(tab => tab.CustomisationCategory == wanted) ?? tabs.Shown.FirstOrDefault();
        return first is null ? undressing : Task.WhenAll(undressing, OnCategoryTabBtnPressed(first));
    }

    protected void MoveCharacter(StylesLayout.CharacterTransformInfo view, bool immediate = false)
    {
        moveTween.Kill();
        zoomTween.Kill();
        CharacterModelRef?.PlayBodyMoodAnimation(CharacterModelRef.AnimationPath(view.mood));
        var rooms = Service.Get<EnvironmentService>();
        if (view.backdropZoom != 1) rooms.FocusCamera(rooms.StartView.Center, rooms.StartView.Height / 2 / view.backdropZoom).Forget();
        else if (rooms.CameraCustomFocus) rooms.ResetCameraPosition(immediate);
        var scale = new Vector3(view.localScale);
        if (immediate) (characterContainer.LocalPosition, characterContainer.LocalScale) = (view.localPos, scale);
        else
        {
            moveTween = characterContainer.TweenLocalPosition(view.localPos, layout.characterZoomInDuration).WithEase(Ease.InOutQuad);
            zoomTween = characterContainer.TweenScale(scale, layout.characterZoomInDuration).WithEase(Ease.InOutQuad);
        }
    }

    protected override void OnTurnOn()
    {
        openScreenTime = Clock.UnscaledTime;
        Service.Get<IEnvironmentService>().ToggleCharacterVisible(false);
        names.ShowSavedNames();
        genderButtons.Show(RigId);
        MoveCharacter(layout.wholeFigure, immediate: true);
        ShowCharacter().Forget();
    }

    protected override void OnTurnOff()
    {
        EventManager.RemoveListener<UserDataUpdatedEvent>(OnUserDataUpdated);
        (currentlySelectedSelectionTab, lookBeforeTrying) = (null, null);
        tabs.HideAll();
        ClearGrid();
        characterSpot.Clear();
        if (Service.Get<EnvironmentService>() is { CameraCustomFocus: true } rooms) rooms.ResetCameraPosition(immediate: true);
    }

    protected override void OnDestroy() => EventManager.RemoveListener<UserDataUpdatedEvent>(OnUserDataUpdated);

    async Task ShowCharacter()
    {
        characterLoadingWheel.SetActive(true);
        try { if (await characterSpot.Show(null, layout.wholeFigure.mood) is null) return; }
        finally { characterLoadingWheel.OrNull()?.SetActive(false); }
        EventManager.Listen<UserDataUpdatedEvent>(OnUserDataUpdated);
        await Wait.NextFrame();     // gives the panel a frame of its own
        if (!IsPanelClosed) await RefreshStylePanel();
    }

    void ClearGrid()
    {
        currentlySelectedStyleBtn = null;
        items.HideAll();
        colourPresets.HideAll();
        materialPresets.HideAll();
        Service.TryGet<StyleIconRenderService>()?.ReleaseAllTextures();
    }

    /// <summary>The style that empties the slots of a tab.</summary>
    static StyleData Nothing(CustomisationSlotCategory[] tab) => new(null, new BackendStyle
    {
        customisationCategoryId = $"{tab[0]}",
        displayNameLocId = NothingName,
        showStyleInGame = true,
        styleSkinValues = tab.ToDictionary(slot => $"{slot}", _ => new SkinData()),
    });
}
