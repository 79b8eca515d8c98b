using static Veyra.CharacterCreator.CharacterCustomisationConsts;
using static Veyra.CharacterCreator.JsonSaveDataClasses;

namespace Veyra.CharacterCreator;

// The characters file, and which of its characters is on screen.
partial class CharacterCreatorMenu
{
    CharactersSaveDataClass characterSaveData = new();

    /// <summary>The name under which the character was last loaded or saved.</summary>
    string characterName = "";

    public void LoadSaveData() => characterSaveData = ReadFile<CharactersSaveDataClass>(FullPathToCreatorCharactersJsonFile);

    public void SaveChanges() => WriteFile(FullPathToCreatorCharactersJsonFile, CreatorFiles.Write(characterSaveData));

    public Character? GetCharacterWithName(string? name) =>
        characterSaveData.characters.Find(character => (character.characterName ?? "") == (name ?? ""));

    public bool DoesCharacterExistInSaveData(string? name) => GetCharacterWithName(name) != null;

    /// <summary>Empty slots are omitted, as the game treats a missing slot as empty.</summary>
    public void SaveCharacter(string name)
    {
        characterNameTextRef.Text = characterName = name;
        if (GetCharacterWithName(name) is not { } character) characterSaveData.characters.Add(character = new() { characterName = name });
        character.rigTypeId = characterModel.CharacterRigTypeId;
        character.appliedSkinsPerCustomisationCategory = AllSlotCategoryIds.Where(characterModel.IsWearingSkin)
            .ToDictionary(slot => slot, slot => new SkinData(characterModel.GetSkinDataForCustomisationCategory(slot, false)));
        SaveChanges();
    }

    /// <summary>Wears exactly what the file says, without defaults or earlier clothes: saving it again changes nothing.</summary>
    public async Task LoadCharacter(Character character)
    {
        characterNameTextRef.Text = characterName = character.characterName;
        characterModel.CharacterSkinsSaveData =
            new(characterModel.ActorId, character.rigTypeId, character.appliedSkinsPerCustomisationCategory, false);
        await characterModel.GenerateSkin(new() { forceDefaultSkinGeneration = false });
        RefreshAll();
    }

    public void DeleteCharacter(Character character)
    {
        characterSaveData.characters.Remove(character);
        SaveChanges();
        UI_LoadCharacter();
    }

    public void UI_LoadCharacter() => OpenPopupWindow(WindowPopupType.LoadCharacter,
        new LoadCharacterPopupWindow.LoadCharacterWindowArgs(
            characterName, characterSaveData.characters, character => LoadCharacter(character).Forget()));

    public void UI_SaveCharacter() => OpenPopupWindow(WindowPopupType.SaveCharacter,
        new SaveCharacterPopupWindow.SaveCharacterWindowArgs(characterName, DoesCharacterExistInSaveData, SaveCharacter));

    public void UI_SetFemaleGender() => SetRig(Female).Forget();

    public void UI_SetMaleGender() => SetRig(Male).Forget();

    async Task SetRig(string rigId)
    {
        if (characterModel.CharacterRigTypeId == rigId) return;
        await characterModel.SetCharacterRigType(rigId);
        RefreshAll();
    }
}

/// <summary>The tool's character. A slot that can't be empty starts with its first style, in its first swatch.</summary>
public sealed class CreatorCharacterSkinHandler : CharacterSkinHandler
{
    public override SkinData GetDefaultSkinForCategory(string rigId, string categoryId)
    {
        var skin = base.GetDefaultSkinForCategory(rigId, categoryId);
        if (IsInactiveSkinName(skin.skinName)) return skin;
        var wardrobe = CharacterCreatorMenu.StylesPanel.StylesOf(rigId);
        var styled = wardrobe.StylesOf(categoryId).Select(style => style.styleSkinValues.GetValueOrDefault(categoryId));
        if (styled.FirstOrDefault(offered => IsValidSkinPath(rigId, offered?.skinName)) is { } first) skin = new(first);
        var linked = CharacterCustomisationConfig.GetColourLinkedCategories(categoryId, false).Select(slot => slot.categoryId);
        if (linked.Prepend(categoryId).SelectMany(wardrobe.ColoursOf).FirstOrDefault() is { } swatch)
            skin.tintColour = new(swatch.colourValue);
        return skin;
    }
}
