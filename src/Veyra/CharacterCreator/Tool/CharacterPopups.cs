using Larkspur.Widgets;
using Veyra.UI;
using static Veyra.CharacterCreator.CharacterCreatorMenu;
using static Veyra.CharacterCreator.DialogueBoxPopupWindow;
using static Veyra.CharacterCreator.JsonSaveDataClasses;

namespace Veyra.CharacterCreator;

/// <summary>Lists the characters of the file, to load, rename or delete one.</summary>
public sealed class LoadCharacterPopupWindow : PopupWindowBase
{
    public readonly record struct LoadCharacterWindowArgs(
        string? selectedCharacterName, List<Character> loadableCharacters, Action<Character>? onCharacterLoaded);

    [Authored] SceneObject loadCharacterCardParentObjRef = null!, loadCharacterCardTemplateRef = null!;
    [Authored] Button loadButton = null!;

    readonly List<LoadCharacterCard> existingCharacterCards = [];
    LoadCharacterWindowArgs args;
    LoadCharacterCard? currentlySelectedCard;

    public override void Refresh()
    {
        if (windowArgs is not LoadCharacterWindowArgs given) return;
        args = given;
        existingCharacterCards.Fill(args.loadableCharacters.Count, loadCharacterCardTemplateRef, loadCharacterCardParentObjRef);
        foreach (var (card, character) in existingCharacterCards.Zip(args.loadableCharacters)) card.Show(this, character);
        int current = args.loadableCharacters.FindIndex(character => (character.characterName ?? "") == (args.selectedCharacterName ?? ""));
        OnCharacterSelected(existingCharacterCards.ElementAtOrDefault(current));
    }

    public void OnCharacterSelected(LoadCharacterCard? card)
    {
        currentlySelectedCard?.ToggleSelectionState(false);
        (currentlySelectedCard = card)?.ToggleSelectionState(true);
        loadButton.Interactable = card != null;
    }

    public void UI_LoadCharacter()
    {
        if (currentlySelectedCard is not { } card) return;
        Close();
        args.onCharacterLoaded?.Invoke(card.Character);
    }
}

public sealed class LoadCharacterCard : Component
{
    [Authored] SceneObject selectionHierarchyRef = null!;
    [Authored] Label characterNameTextRef = null!;

    LoadCharacterPopupWindow loadCharacterPopupWindow = null!;

    [NotAuthored] public Character Character { get; private set; } = null!;

    public void Show(LoadCharacterPopupWindow owner, Character character) =>
        (loadCharacterPopupWindow, Character, characterNameTextRef.Text) = (owner, character, character.characterName);

    public void ToggleSelectionState(bool on) => selectionHierarchyRef.SetActive(on);

    public void UI_SelectCharacter() => loadCharacterPopupWindow.OnCharacterSelected(this);

    public void UI_RenameCharacter() => Rename().Forget();

    public void UI_DeleteCharacter() => Instance.OpenPopupWindow(WindowPopupType.DialogueBoxPopup, new DialogueBoxArgs(
        () => "Delete?", () => $"Take {Character.characterName} out of the characters file?",
        callbackWhenYesPressed: () => Instance.DeleteCharacter(Character), callbackWhenNoPressed: Instance.UI_LoadCharacter));

    async Task Rename()
    {
        var response = await RuntimeEditorTools.ShowTextInputWindow("Rename Character", Character.characterName);
        if (!response.Saved) return;
        characterNameTextRef.Text = Character.characterName = response.NewValue ?? "";
        Instance.SaveChanges();
    }
}

/// <summary>Asks for the name to save the character under, and whether to replace one that already has it.</summary>
public sealed class SaveCharacterPopupWindow : PopupWindowBase
{
    public readonly record struct SaveCharacterWindowArgs(
        string? characterName, Func<string, bool>? checkIfCharacterExistsInSaveDataFunc,
        Action<string>? onClosedWithSuccessfulSaveRequest, Action? onClosedWithoutSaveRequest = null);

    [Authored] InputField nameInputFieldRef = null!;

    SaveCharacterWindowArgs args;

    public override void Refresh()
    {
        if (windowArgs is not SaveCharacterWindowArgs given) return;
        args = given;
        nameInputFieldRef.SetWithoutNotify(args.characterName);
        nameInputFieldRef.Focus();
    }

    public void UI_SaveCharacter()
    {
        if (args.checkIfCharacterExistsInSaveDataFunc?.Invoke(nameInputFieldRef.Value) != true) SaveCharacterData();
        else
            Menu.OpenPopupWindow(WindowPopupType.DialogueBoxPopup, new DialogueBoxArgs(
                () => "Overwrite?", () => "Character already exists in save data. Overwrite?", callbackWhenYesPressed: SaveCharacterData,
                callbackWhenNoPressed: () => Menu.OpenPopupWindow(WindowPopupType.SaveCharacter, args)));
    }

    public void SaveCharacterData()
    {
        args.onClosedWithSuccessfulSaveRequest?.Invoke(nameInputFieldRef.Value);
        Close();
    }

    public override void UI_Close()
    {
        args.onClosedWithoutSaveRequest?.Invoke();
        Close();
    }

    protected override void Update()
    {
        if (Input.TakePress(Key.Enter)) UI_SaveCharacter();
    }
}
