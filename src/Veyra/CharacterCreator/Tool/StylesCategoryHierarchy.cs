using Veyra.UI;
using static Veyra.CharacterCreator.CharacterCreatorMenu;
using static Veyra.CharacterCreator.JsonSaveDataClasses;

namespace Veyra.CharacterCreator;

/// <summary>
/// The styles and swatches of one slot on the character's rig. A press tries one on, a second press edits it. After each rebuild,
/// what the character wears is selected.
/// </summary>
public sealed partial class StylesCategoryHierarchy : UICharacterCustomisationComponentBase
{
    [Authored] Label categoryTextComRef = null!;
    [Authored] SceneObject stylesButtonsParentRef = null!, stylesButtonTemplateRef = null!;

    readonly List<StylesButton> existingStylesButtons = [];
    List<string> alreadyColouredCategories = [];
    SlotList<StyleCustomisationItemsContents> styles = null!;

    [NotAuthored] public CustomisationSlotCategory MainCustomisationCategory { get; private set; } = CustomisationSlotCategory.Face;

    /// <summary>The slots that its styles dress, its own first.</summary>
    [NotAuthored] public List<string> AllEditingCustomisationCategories { get; private set; } = [];

    [NotAuthored] public StylesButton? CurrentlySelectedStylesButton { get; private set; }

    public List<StyleCustomisationItemsContents> StylesSaveData => styles.Items;

    string Slot => MainCustomisationCategory.ToString();

    CharacterCustomisationConfig.CustomisationData Rules => RulesOf(Slot);

    static StylesSaveDataClass Wardrobe => CharacterCreatorMenu.StylesPanel.StylesOf(Model.CharacterRigTypeId);

    public void Show(CustomisationSlotCategory category, List<string> currentlyColouredCategories)
    {
        (MainCustomisationCategory, alreadyColouredCategories) = (category, [.. currentlyColouredCategories]);
        Refresh();
    }

    public override void Refresh()
    {
        if (!IsActiveAndEnabled) return;
        categoryTextComRef.Text = Rules.shorthandName;
        AllEditingCustomisationCategories = [Slot, .. CharacterCreatorMenu.CharacterCreatorConfig.GetCreatorToolLinkedCategories(Slot)];
        styles = new(this, Wardrobe.stylesContentsSaveData.stylesPerCustomisationCategory, []);
        int none = Rules.NeedsDefault ? 0 : 1, worn = StylesSaveData.FindIndex(IsWorn);
        existingStylesButtons.Fill(none + StylesSaveData.Count, stylesButtonTemplateRef, stylesButtonsParentRef);
        for (int index = -none; index < StylesSaveData.Count; index++) existingStylesButtons[none + index].Show(this, index, index == worn);
        CurrentlySelectedStylesButton = existingStylesButtons.ElementAtOrDefault(none + worn);
        ShowSwatches();
    }

    public void OnClickedStyleButton(StylesButton button)
    {
        CurrentlySelectedColourButton = Select(CurrentlySelectedColourButton, null);
        if (button != CurrentlySelectedStylesButton)
        {
            CurrentlySelectedStylesButton = Select(CurrentlySelectedStylesButton, button);
            if (button.Style is { } chosen) ShowStyleOnCharacter(chosen).Forget();
            else Model.SetSkinsForCategories(AllEditingCustomisationCategories.ToDictionary(slot => slot, _ => new SkinData())).Forget();
        }
        else if (button.Style is { } style)
            Menu.OpenPopupWindow(WindowPopupType.EditStyleMenu, new EditStylesPopupWindow.StylesWindowArgs(
                [.. AllEditingCustomisationCategories], new(style),
                OnStylesValuesModified, OnDeleteCurrentlySelectedStylesPreset, OnConfirmStylesModifications));
    }

    public void OnStylesValuesModified(StyleCustomisationItemsContents style)
    {
        if (CurrentlySelectedStylesButton is not { Index: >= 0 } button) return;
        StylesSaveData[button.Index] = new(style);
        button.Refresh();
        ShowStyleOnCharacter(StylesSaveData[button.Index]).Forget();
    }

    public void OnConfirmStylesModifications() => styles.Save();

    public void OnDeleteCurrentlySelectedStylesPreset() => styles.Remove(CurrentlySelectedStylesButton);

    /// <summary>Starts with a skin that has no style yet, if there is one: no two styles may have the same.</summary>
    public void UI_AddNewStyle()
    {
        var used = StylesSaveData.Select(style => SkinOf(style, Slot).skinName);
        var skin = Model.GetDefaultSkinForCategory(Model.CharacterRigTypeId, Slot);
        skin.skinName = Model.SkinNamesOf(Model.CharacterRigTypeId, Slot).Except(used).FirstOrDefault(skin.skinName);
        styles.Add(new() { styleSkinValues = { [Slot] = skin } });
    }

    public void UI_ReorderStyleLeft() => styles.Move(CurrentlySelectedStylesButton, -1);

    public void UI_ReorderStyleRight() => styles.Move(CurrentlySelectedStylesButton, 1);

    /// <summary>Linked slots that the style leaves out are emptied.</summary>
    async Task ShowStyleOnCharacter(StyleCustomisationItemsContents style)
    {
        string? material = CurrentlySelectedMaterialButton?.Preset.materialName;
        foreach (string slot in style.styleSkinValues.Keys.Union(AllEditingCustomisationCategories).ToList())
        {
            var rules = RulesOf(slot);
            Color? tint = !rules.canBeTinted ? Color.White : rules.saveColourValuePerStyle ? null : Model.GetPartColour(slot);
            await Model.SetSkinForCategory(slot, SkinOf(style, slot), tint, material);
        }
    }

    bool IsWorn(StyleCustomisationItemsContents style) =>
        AllEditingCustomisationCategories.TrueForAll(
            slot => SkinOf(style, slot).skinName == Model.GetSkinNameForCustomisationCategory(slot));

    static SkinData SkinOf(StyleCustomisationItemsContents style, string slot) => style.styleSkinValues.GetValueOrDefault(slot) ?? new();

    static CharacterCustomisationConfig.CustomisationData RulesOf(string slot) =>
        CharacterCreatorMenu.CharacterCustomisationConfig.GetCustomisationData(slot);

    static T? Select<T>(T? before, T? now) where T : HierarchyButton
    {
        before?.ToggleSelectionState(false);
        now?.ToggleSelectionState(true);
        return now;
    }

    /// <summary>
    /// One of the row's three lists. If the file has none, it is added by the first edit, not by merely being viewed.
    /// </summary>
    sealed class SlotList<T>(StylesCategoryHierarchy row, Dictionary<string, List<T>> lists, IEnumerable<T> suggested)
    {
        public List<T> Items { get; } = lists.GetValueOrDefault(row.Slot) ?? [.. suggested];

        public void Save()
        {
            lists[row.Slot] = Items;
            CharacterCreatorMenu.StylesPanel.SaveChanges();
        }

        public void Add(T item) => Change(() => Items.Add(item));

        public void Remove(HierarchyButton? selected)
        {
            if (selected is { Index: >= 0 and var at }) Change(() => Items.RemoveAt(at));
        }

        public void Move(HierarchyButton? selected, int by)
        {
            if (selected is not { Index: >= 0 and var at } || at + by < 0 || at + by >= Items.Count) return;
            Change(() => (Items[at], Items[at + by]) = (Items[at + by], Items[at]));
        }

        void Change(Action change)
        {
            change();
            Save();
            row.Refresh();
        }
    }
}
