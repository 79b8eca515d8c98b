using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Widgets;
using Veyra.CharacterCreator;
using Veyra.Core;
using Veyra.Events;
using Veyra.Server;
using static Veyra.CharacterCreator.CharacterCustomisationConsts;

namespace Veyra.UI;

/// <summary>A new player's first choice: one of a few faces, and a name.</summary>
public sealed class PNL_StylesFTUEPresets : UIPanel_Validated
{
    const string ScreenName = "ftuePresets";

    /// <summary>Which one of a row is selected at first.</summary>
    const int Preselected = 1;

    [Authored] SceneObject femalePresetButtonsHierarchy = null!, malePresetButtonsHierarchy = null!;
    [Authored] GenderButtons genderButtons = null!;
    [Authored] NameFields names = null!;

    readonly PressGuard guard = new();

    /// <summary>Kept, with the chosen preset, when the panel is closed and shown again.</summary>
    string rigSelectionState = Female;
    StylesCharacterPresetBtn? selectedPresetBtn;
    double openScreenTime;

    public NameFields Names => names;

    string OtherRig => rigSelectionState == Male ? Female : Male;

    /// <summary>Makes the preset the player's look at once. The other figure gets the first of its own row.</summary>
    public void OnPresetButtonClicked(StylesCharacterPresetBtn preset)
    {
        if (guard.IsBusy) return;
        selectedPresetBtn = preset;
        foreach (var button in PresetsOf(rigSelectionState)) button.ToggleSelectionHighlight(button == preset);
        var styles = Service.Get<CharacterCustomisationService>();
        if (styles.GetCharacterWithCreatorId(preset.CharacterCreatorId) is not { } chosen)
        {
            EngineLog.Error($"Preset Character with ID <color=orange>{preset.CharacterCreatorId}</color> could not be found in the "
                + "CharacterCustomisationService Character's Data.");
            return;
        }
        var look = new CharacterSkinSaveData(VeyraCharacterSkinHandler.PlayerCharacterID, rigSelectionState, isDebugCharacter: false);
        look.ApplySkins(chosen.appliedSkinsPerCustomisationCategory);
        look.characterRigType = OtherRig;
        if (PresetsOf(OtherRig) is [var first, ..]) look.ApplySkins(styles.GetSkinsForCharacter(first.CharacterCreatorId));
        look.characterRigType = rigSelectionState;
        look.Save();
        SaveData.SetBool(PNL_StylesBase.OtherFigureIsNew, true);
    }

    public void UI_OnClickedShowPresets(string rigId)
    {
        if (guard.IsBusy) return;
        EventManager.Fire(
            this, new UIButtonClickedEvent { ScreenName = ScreenName, ButtonId = rigId == Male ? "maleGender" : "femaleGender" });
        if (rigId == rigSelectionState) return;
        (rigSelectionState, selectedPresetBtn) = (rigId, null);
        genderButtons.Mark(rigId);
        names.RandomiseCharacterName(rigId == Female);
        ShowPresets();
    }

    public void UI_OnShowFullCustomisationButtonClicked() => guard.Run(() =>
    {
        EventManager.Fire(this, new UIButtonClickedEvent { ScreenName = ScreenName, ButtonId = "customize" });
        return CharacterCreation.BehindCover(() =>
        {
            ((PNL_StylesFTUEVersion)UIPanelService.ShowOnly(UIPanelIds.StylesFTUEVersion)).GoOnFrom(this);
            return Task.CompletedTask;
        });
    });

    public void UI_OnConfirmButtonClicked() => guard.Run(async () =>
    {
        if (!await names.TrySaveCharacterName()) return;
        float screenTime = (float)(Clock.UnscaledTime - openScreenTime);
        EventManager.Fire(
            this, new CustomisationSavedEvent { SelectedItems = selectedPresetBtn?.CharacterCreatorId ?? None, ScreenTime = screenTime });
        await CharacterCreation.EnterStory(this, () => AsyncCall.TrySaveProgress(
            () => SaveData.SaveAsync("Save character customisation", onlySaveIfChanged: false), AsyncCall.LoadingScreenType.None));
    });

    protected override void OnTurnOn()
    {
        openScreenTime = Clock.UnscaledTime;
        if (selectedPresetBtn is null) rigSelectionState = VeyraCharacterSkinHandler.PlayerCharacterRigTypeId;      // from an earlier run
        genderButtons.Show(rigSelectionState);
        names.ShowSavedNames();
        ShowPresets();
    }

    protected override void OnTurnOff()
    {
        foreach (var button in GetComponentsInChildren<StylesCharacterPresetBtn>(includeInactive: true)) button.Hide();
    }

    protected override void Update()
    {
        if (BackKey.Take()) VeyraHelpers.AskUserIfWantCloseApp();
    }

    void ShowPresets()
    {
        femalePresetButtonsHierarchy.SetActive(rigSelectionState == Female);
        malePresetButtonsHierarchy.SetActive(rigSelectionState == Male);
        PresetsOf(OtherRig).ForEach(button => button.Hide());
        var presets = PresetsOf(rigSelectionState);
        presets.ForEach(button => button.Show(this).Forget());
        if ((selectedPresetBtn ?? presets.Take(Preselected + 1).LastOrDefault()) is { } chosen) OnPresetButtonClicked(chosen);
    }

    List<StylesCharacterPresetBtn> PresetsOf(string rigId) =>
        (rigId == Male ? malePresetButtonsHierarchy : femalePresetButtonsHierarchy).GetComponentsInChildren<StylesCharacterPresetBtn>(true);
}

/// <summary>One ready-made character on its card. It beams when it is chosen.</summary>
public sealed class StylesCharacterPresetBtn : Component
{
    const float ChosenScale = 1.06f, GrowSeconds = 0.25f;

    [Authored] string characterCreatorId = "";
    [Authored] CharacterSpot spot = null!;
    [Authored] SceneObject equippedIconHierarchy = null!;

    /// <summary>The names of the animations, without the rig's prefix.</summary>
    [Authored] string waitingMood = "", chosenMood = "", greeting = "";

    PNL_StylesFTUEPresets? ftuePresetsPnl;

    public string CharacterCreatorId => characterCreatorId;

    public async Task Show(PNL_StylesFTUEPresets panel)
    {
        ftuePresetsPnl = panel;
        equippedIconHierarchy.SetActive(false);
        if (await spot.Show(characterCreatorId, waitingMood) != null && equippedIconHierarchy.ActiveSelf) Act(isChosen: true);
    }

    public void Hide() => spot.Clear();

    public void ToggleSelectionHighlight(bool on)
    {
        Transform.TweenScale(on ? ChosenScale : 1, GrowSeconds).WithEase(Ease.OutBack);
        if (on == equippedIconHierarchy.ActiveSelf) return;
        equippedIconHierarchy.SetActive(on);
        Act(on);
    }

    public void UI_PressButton() => ftuePresetsPnl?.OnPresetButtonClicked(this);

    void Act(bool isChosen)
    {
        if (spot.Character is not { } character) return;
        character.PlayBodyMoodAnimation(character.AnimationPath(isChosen ? chosenMood : waitingMood));
        if (isChosen) character.PlayOneShotAnimation(character.AnimationPath(greeting));
    }
}

/// <summary>The transitions between the screens for character creation, and back into the story.</summary>
static class CharacterCreation
{
    public static Task BehindCover(Func<Task> work) => Service.Get<LoadingTransitionService>().BehindWipe(work);

    /// <summary>Saves, and continues the scene, where the player already has the new look. Tells the player if that fails.</summary>
    public static Task EnterStory(object sender, Func<Task> save) =>
        AsyncCall.Try(BehindCover(() => SaveAndGoOn(sender, save)), loadingScreenType: AsyncCall.LoadingScreenType.None);

    static async Task SaveAndGoOn(object sender, Func<Task> save)
    {
        EventManager.Fire(sender, new PrimaryFTUESectionEvent(PrimaryFTUESectionId.b_InitialCustomisationLetsGo));
        await save();
        if (Service.Get<NarrativeCharactersService>().PlayerCharacterModel is { } player) await player.LoadPlayerSkin();
        await GameFSM.FSM.ChangeStateAsync(FSM_Narrative.StateName);
    }
}
