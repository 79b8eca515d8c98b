using System.Globalization;
using static Veyra.CharacterCreator.CharacterCustomisationConsts;
using static Veyra.CharacterCreator.JsonSaveDataClasses;

namespace Veyra.CharacterCreator;

/// <summary>Edits a copy of a style, and reports each change. Closing reports the original style.</summary>
public sealed class EditStylesPopupWindow : PopupWindowBase
{
    /// <param name="customisationCategoryItemsToEdit">The style's own slot, then those that are linked to it.</param>
    public readonly record struct StylesWindowArgs(
        List<string> customisationCategoryItemsToEdit, StyleCustomisationItemsContents styleToEdit,
        Action<StyleCustomisationItemsContents>? onStylesValuesChanged, Action? onStyleDeletionRequested, Action? onStylesValuesConfirmed);

    [Authored] Label styleIDTextRef = null!, faultText = null!;
    [Authored] Toggle showStyleInGameToggleRef = null!, showStyleInFTUEToggleRef = null!, isBundleItemToggleRef = null!;
    [Authored] Dropdown currencyTypeDropdownRef = null!;
    [Authored] InputField currencyCostInputFieldRef = null!;
    [Authored] SceneObject editStylesParentObjRef = null!;
    [Authored] Button saveButton = null!;

    /// <summary>In the column order of the names table, English first.</summary>
    [Authored] InputField[] nameFields = [];

    readonly List<EditStyleOptionsLayoutHandler> existingStylesLayouts = [];
    StylesWindowArgs args;
    StyleCustomisationItemsContents currentStyleData = new();

    /// <summary>Letters and spaces are ignored; if the rest isn't a number, this is 0.</summary>
    int SelectedCurrencyCost
    {
        get
        {
            char[] digits = [.. currencyCostInputFieldRef.Value.Where(sign => !char.IsAsciiLetter(sign) && !char.IsWhiteSpace(sign))];
            return int.TryParse(digits, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out int cost) ? cost : 0;
        }
    }

    string EnglishName => nameFields[0].Value.Trim();

    static StyleNames Names => CharacterCreatorMenu.StylesPanel.Names;

    public override void Initialise() => currencyTypeDropdownRef.Options = [.. CurrencyTypes];

    public override void Refresh()
    {
        if (windowArgs is not StylesWindowArgs given) return;
        (args, currentStyleData) = (given, new(given.styleToEdit));
        showStyleInGameToggleRef.SetWithoutNotify(currentStyleData.showStyleInGame);
        showStyleInFTUEToggleRef.SetWithoutNotify(currentStyleData.showStyleInFTUE);
        isBundleItemToggleRef.SetWithoutNotify(currentStyleData.isBundleItem);
        currencyTypeDropdownRef.SetWithoutNotify(Array.IndexOf(CurrencyTypes, currentStyleData.currencyType));
        currencyCostInputFieldRef.SetWithoutNotify(currentStyleData.currencyCost.ToString(CultureInfo.InvariantCulture));
        ShowNames(Names.Find(currentStyleData.displayNameLocId), from: 0);
        existingStylesLayouts.ForEach(layout => layout.Object.SetActive(false));
        foreach (string slot in args.customisationCategoryItemsToEdit)
        {
            currentStyleData.styleSkinValues.TryAdd(slot, Model.GetDefaultSkinForCategory(Model.CharacterRigTypeId, slot));
            GetOrAddFreeStylesLayout(slot).Show(this, slot, currentStyleData.styleSkinValues[slot]);
        }
        Judge();
    }

    public void OnModificationsMade()
    {
        args.onStylesValuesChanged?.Invoke(AsWritten());
        Judge();
    }

    /// <summary>Applies the toggles and the price, including the currency, as a new style has none.</summary>
    public void UI_OnValuesModified()
    {
        currentStyleData.showStyleInGame = showStyleInGameToggleRef.Value;
        currentStyleData.showStyleInFTUE = showStyleInFTUEToggleRef.Value;
        currentStyleData.isBundleItem = isBundleItemToggleRef.Value;
        (currentStyleData.currencyType, currentStyleData.currencyCost) = (currencyTypeDropdownRef.Chosen, SelectedCurrencyCost);
        OnModificationsMade();
    }

    /// <summary>A name that is already in the table fills in its translations.</summary>
    public void UI_OnNameModified()
    {
        ShowNames(Names.Find(EnglishName), from: 1);
        Judge();
    }

    public void UI_SaveStyle()
    {
        if (EnglishName.Length > 0)
        {
            if (Names.Store([.. nameFields.Select(field => field.Value.Trim())]) is not { } locId) return;
            if (locId != currentStyleData.displayNameLocId)
            {
                (currentStyleData.displayNameLocId, currentStyleData.description) = (locId, EnglishName);
                OnModificationsMade();
            }
        }
        args.onStylesValuesConfirmed?.Invoke();
        Close();
    }

    public void UI_DeleteStyle()
    {
        args.onStylesValuesChanged?.Invoke(args.styleToEdit);
        args.onStyleDeletionRequested?.Invoke();
        Close();
    }

    public override void UI_Close()
    {
        args.onStylesValuesChanged?.Invoke(args.styleToEdit);
        Close();
    }

    /// <summary>Without linked slots that were only added for editing: even an empty one would change the style's id.</summary>
    StyleCustomisationItemsContents AsWritten()
    {
        var style = new StyleCustomisationItemsContents(currentStyleData);
        foreach (string slot in args.customisationCategoryItemsToEdit.Skip(1).Except(args.styleToEdit.styleSkinValues.Keys))
            if (IsInactiveSkinName(style.styleSkinValues[slot].skinName)) style.styleSkinValues.Remove(slot);
        return style;
    }

    /// <summary>A style that the game couldn't use can't be saved.</summary>
    void Judge()
    {
        var (style, panel) = (AsWritten(), CharacterCreatorMenu.StylesPanel);
        bool lacksName = style is { showStyleInGame: true, displayNameLocId: 0 } && EnglishName.Length == 0;
        string? fault = panel.FindFault(style) ?? (lacksName ? "A style that the game shows needs a name." : null);
        (styleIDTextRef.Text, faultText.Text) = (style.GetStyleId(), fault ?? panel.FindRemark(style) ?? "");
        saveButton.Interactable = fault is null;
    }

    void ShowNames(string[] names, int from)
    {
        for (int language = from; language < nameFields.Length; language++)
            nameFields[language].SetWithoutNotify(names.ElementAtOrDefault(language));
    }

    EditStyleOptionsLayoutHandler GetOrAddFreeStylesLayout(string slot)
    {
        var template = CharacterCreatorMenu.CharacterCreatorConfig.GetEditStylesPopupStyleLayoutHandler(slot);
        var kind = template.GetComponent<EditStyleOptionsLayoutHandler>()!.GetType();
        var layout = existingStylesLayouts.Find(free => !free.Object.ActiveSelf && free.GetType() == kind);
        if (layout is null)
            existingStylesLayouts.Add(layout = template.Instantiate(editStylesParentObjRef).GetComponent<EditStyleOptionsLayoutHandler>()!);
        layout.Transform.SetAsLastSibling();
        layout.Object.SetActive(true);
        return layout;
    }
}
