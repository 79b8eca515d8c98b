using Larkspur.Events;
using Larkspur.Widgets;
using Veyra.CharacterCreator;
using Veyra.Core;
using Veyra.Events;
using static Veyra.CharacterCreator.CharacterCreatorGameSpecificConsts.StylesInfo;
using static Veyra.CharacterCreator.VeyraCharacterSkinHandler;

namespace Veyra.UI;

/// <summary>Detailed character creation: every free style at once, and a last look before the story goes on.</summary>
public sealed class PNL_StylesFTUEVersion : PNL_StylesBase, IFTUEStyles
{
    [Authored] SceneObject uiContainer = null!, confirmContainer = null!;
    [Authored] Label fullName = null!;

    /// <summary>How the figure is framed for the last look.</summary>
    [Authored] StylesLayout.CharacterTransformInfo focus = new();

    /// <summary>Whether there may be more to lose than an unchanged ready-made look.</summary>
    bool hasOwnLook;

    protected override RandomisationConstraints Randomisation => RandomisationConstraints.FTUEItemsOnly;

    public Dictionary<CustomisationSlotCategory, Dictionary<string, List<StyleData>>> GetApplicableStyles() =>
        AllStyleSectionTypes.SelectMany(GetApplicableStyles)
            .Select(tab => (tab.Key, PerRig: tab.Value.Where(rig => rig.Value.Count > 0).ToDictionary()))
            .Where(tab => tab.PerRig.Count > 0).ToDictionary();

    /// <summary>Starts with the ready-made face and the name from the previous screen.</summary>
    public void GoOnFrom(PNL_StylesFTUEPresets presets)
    {
        hasOwnLook = false;
        names.TakeOver(presets.Names);
    }

    /// <summary>The player is done: on to the last look.</summary>
    public void UI_CloseStylesPanel() => Press(() => guard.RunAsync(async () =>
    {
        if (!await names.TrySaveCharacterName()) return;
        ShowStep(isConfirming: true);
        fullName.Text = $"{names.FirstName} {names.LastName}";
        MoveCharacter(focus);
        EventManager.Fire(this, new PrimaryFTUESectionEvent(PrimaryFTUESectionId.b_InitialCustomisationConfirm));
    }));

    public void UI_CancelEnterStoryClicked() => Press(() =>
    {
        ShowStep(isConfirming: false);
        return RefreshStylePanel();
    });

    public void UI_ConfirmEnterStoryClicked() => Press(() => guard.RunAsync(() => CharacterCreation.EnterStory(this, CloseStylesPanel)));

    /// <summary>Going back discards the look, so players who have changed anything are asked first.</summary>
    public void UI_ReturnToCharacterPresetsMenu() => guard.Run(async () =>
    {
        var question = UIPanelService.GetPopup(UIPopupIds.PopupYesNo).SetTitle("Wardrobe_WhoAreYou").SetBodyText("Wardrobe_BackAsks");
        hasOwnLook |= SaveLook();
        if (hasOwnLook && await question.ShowPopupOnTopAsync() != PopupResult_Confirm) return;
        await CharacterCreation.BehindCover(() =>
        {
            ((PNL_StylesFTUEPresets)UIPanelService.ShowOnly(UIPanelIds.StylesFTUEPresets)).Names.TakeOver(names);
            return Task.CompletedTask;
        });
    });

    protected override bool CanShowSkinOption(StyleData style) => style.StyleInfo.showStyleInFTUE;

    protected override void OnCharacterRigChanged() => DrawName();

    protected override Task Surprise()
    {
        DrawName();
        return base.Surprise();
    }

    protected override Task RefreshStylePanel() => ShowTabs(GetApplicableStyles(), currentlySelectedSelectionTab?.CustomisationCategory);

    protected override void OnTurnOn()
    {
        hasOwnLook = true;
        ShowStep(isConfirming: false);
        base.OnTurnOn();
    }

    protected override void Update()
    {
        if (!BackKey.Take()) return;
        if (uiContainer.ActiveSelf) UI_ReturnToCharacterPresetsMenu();
        else VeyraHelpers.AskUserIfWantCloseApp();
    }

    void DrawName() => names.RandomiseCharacterName(RigId == CharacterCustomisationConsts.Female);

    void ShowStep(bool isConfirming)
    {
        uiContainer.SetActive(!isConfirming);
        confirmContainer.SetActive(isConfirming);
    }
}
