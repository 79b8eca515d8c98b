using System.Diagnostics.CodeAnalysis;

namespace Veyra.CharacterCreator;

/// <summary>The rigs that characters are built on. Files and saves contain the member's name: the rig id.</summary>
public enum CharacterRigType { Female, Male }

/// <summary>The slots of a character, which hold one skin each. Files and saves contain the member's name: the slot category id.</summary>
public enum CustomisationSlotCategory
{
    Body, Face, Hair, Iris, Eyes, Eyelashes, Eyebrows, Nose, Mouth, Teeth, Blush, Blemishes, Makeup,
    ClothingTop, ClothingBottom, ClothingShoes, ClothingOutfit,
    AccessoryEyewear, AccessoryHat, HatHair, AccessoryBag, AccessoryBag_Shoulder, AccessoryBracelet, AccessoryEarrings, AccessoryNecklace,
    UI, Prop,
}

public static class CharacterCustomisationConsts
{
    /// <summary>Means no skin, no material or no animation.</summary>
    public const string None = @"N\A";

    public const string Female = nameof(CharacterRigType.Female), Male = nameof(CharacterRigType.Male);

    public static readonly CustomisationSlotCategory[] AllSlotCategories = Enum.GetValues<CustomisationSlotCategory>();

    /// <summary>The ids of <see cref="AllSlotCategories"/>, in the same order.</summary>
    public static readonly string[] AllSlotCategoryIds = Enum.GetNames<CustomisationSlotCategory>();

    public static readonly CharacterRigType[] AllRigTypes = Enum.GetValues<CharacterRigType>();

    /// <summary>The currencies that a style's price can be in. Coin tokens are the credits.</summary>
    public static readonly string[] CurrencyTypes = ["COINS", "STARS", "COIN TOKENS"];

    /// <summary>The file that the game itself loads, for tools that change it.</summary>
    public static string FullPathToCreatorCharactersJsonFile => Path.Combine(ContentCatalogue.Base, "people", "CreatorCharacters.json");

    /// <inheritdoc cref="FullPathToCreatorCharactersJsonFile"/>
    public static string FullPathToCreatorStylesJsonFile => Path.Combine(ContentCatalogue.Base, "people", "CreatorStylesContents.json");

    public static bool IsValidSkinName([NotNullWhen(true)] string? name) => !string.IsNullOrEmpty(name) && name != None;

    public static bool IsInactiveSkinName([NotNullWhen(false)] string? name) => !IsValidSkinName(name);

    public static bool IsValidAnimationPath([NotNullWhen(true)] string? path) => IsValidSkinName(path);

    /// <summary>The part of a skin's or an animation's name after the last "/".</summary>
    public static ReadOnlySpan<char> ShortName(ReadOnlySpan<char> path) => path[(path.LastIndexOf('/') + 1)..];
}
