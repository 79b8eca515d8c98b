using System.Text.RegularExpressions;
using static Veyra.CharacterCreator.CustomisationSlotCategory;
using static Veyra.CharacterCreator.JsonSaveDataClasses;

namespace Veyra.CharacterCreator;

/// <summary>An add-on that finds matching skins by their names.</summary>
public abstract class MatchingSkinHandler : CharacterSkinHandler.SpecialisedCharacterSkinHandler
{
    /// <summary>A skin's name without the slot's folder; empty if it isn't in that folder.</summary>
    protected static string NameIn(CharacterSkinHandler character, string categoryId, string skinName)
    {
        var rules = character.CharacterCustomisationConfig.GetCustomisationData(categoryId);
        string folder = rules.GetPathIdentifier(character.CharacterRigTypeId);
        return skinName.StartsWith(folder, StringComparison.Ordinal) ? skinName[folder.Length..] : "";
    }

    /// <summary>The first skin in a slot's folder whose name matches.</summary>
    protected static SkinData? Find(CharacterSkinHandler character, string categoryId, Func<string, bool> fits)
    {
        var names = character.SkinNamesOf(character.CharacterRigTypeId, categoryId);
        return names.FirstOrDefault(name => fits(NameIn(character, categoryId, name))) is { } found ? new() { skinName = found } : null;
    }
}

/// <summary>Adds the iris, lashes and make-up made for the shape of the eyes. Those that don't exist for it are left out.</summary>
public sealed partial class EyeSkinHandler : MatchingSkinHandler
{
    public override IReadOnlyList<string> SpecialisedCategories { get; } = [nameof(Eyes), nameof(Eyelashes), nameof(Makeup)];

    public override Dictionary<string, SkinData> HandleSkinAttachmentsAssignment(
        string categoryId, CharacterSkinHandler character, SkinData skin, IReadOnlyDictionary<string, SkinData> queued)
    {
        if (categoryId != nameof(Eyes)) return [];
        var worn = new Dictionary<string, SkinData> { [categoryId] = skin };
        if (EyeName().Match(NameIn(character, categoryId, skin.skinName)) is not { Success: true } eye) return worn;

        string Chosen(string slot) => queued.GetValueOrDefault(slot)?.skinName ?? character.GetSkinNameForCustomisationCategory(slot);
        void Add(string slot, Func<string, bool> fits)
        {
            if (Find(character, slot, fits) is { } match) worn[slot] = match;
        }
        string stem = eye.Value;
        Add(nameof(Iris), name => name.StartsWith(stem, StringComparison.Ordinal));
        if (LashesName().Match(Chosen(nameof(Eyelashes))) is { Success: true } lashes)
            Add(nameof(Eyelashes), name => name == $"{stem}eyelashes-{lashes.Groups[1]}");
        if (MakeupFor(eye.Groups[1].Value, stem, Chosen(nameof(Makeup))) is { } makeup) Add(nameof(Makeup), name => name == makeup);
        return worn;
    }

    /// <summary>The name of the make-up with the same number and of the same family, for other eyes.</summary>
    internal static string? MakeupFor(string eyePrefix, string stem, string chosen)
    {
        var match = MakeupName().Match(chosen) is { Success: true } usual ? usual : ActorsMakeupName().Match(chosen);
        if (!match.Success) return null;
        string number = match.Groups[1].Value;
        if (eyePrefix.EndsWith("NPC", StringComparison.Ordinal)) return $"{eyePrefix}-{number}-makeup";
        bool hasTears = chosen.EndsWith("TEARS", StringComparison.Ordinal);
        string family = chosen.Contains("-LTR-makeup-") ? "LTR-" : !hasTears && chosen.Contains("-FPK-makeup") ? "FPK-" : "";
        return $"{stem}{family}makeup-{number}{(hasTears ? "-TEARS" : "")}";
    }

    [GeneratedRegex("^(.+?)-eye-(.+?)-")]
    private static partial Regex EyeName();

    [GeneratedRegex(@"^.+?-eyelashes-(\d+)")]
    private static partial Regex LashesName();

    [GeneratedRegex(@"^.+?-makeup-(\d+)")]
    private static partial Regex MakeupName();

    [GeneratedRegex(@"^.+?-(\d+)-makeup")]
    private static partial Regex ActorsMakeupName();
}

/// <summary>Adds the teeth that belong to the lips, if they are a separate skin.</summary>
public sealed partial class LipsSkinHandler : MatchingSkinHandler
{
    public override IReadOnlyList<string> SpecialisedCategories { get; } = [nameof(Mouth)];

    public override Dictionary<string, SkinData> HandleSkinAttachmentsAssignment(
        string categoryId, CharacterSkinHandler character, SkinData skin, IReadOnlyDictionary<string, SkinData> queued)
    {
        var worn = new Dictionary<string, SkinData> { [categoryId] = skin };
        var lips = LipsName().Match(NameIn(character, categoryId, skin.skinName));
        if (lips.Success && Find(character, categoryId, name => name == lips.Value + "teeth") is { } teeth) worn[nameof(Teeth)] = teeth;
        return worn;
    }

    [GeneratedRegex("^.+?-lip-.+?-")]
    private static partial Regex LipsName();
}

/// <summary>Poses the feet to match the heels of the shoes.</summary>
public sealed class ShoesSkinHandler : CharacterSkinHandler.SpecialisedCharacterSkinHandler
{
    [Authored] string maleRegularShoesTypeAnimation = "", maleHighHeelsTypeAnimation = "";
    [Authored] string femaleRegularShoesTypeAnimation = "", femaleHighHeelsTypeAnimation = "";

    public override IReadOnlyList<string> SpecialisedCategories { get; } = [nameof(ClothingShoes)];

    public override Dictionary<string, SkinData>? HandleSkinAttachmentsAssignment(
        string categoryId, CharacterSkinHandler character, SkinData skin, IReadOnlyDictionary<string, SkinData> queued)
    {
        GetAnimationOutputs(character, skin, out string play, out string stop);
        character.RemoveAnimationFromCategory(categoryId, stop);
        character.PlayAnimationForCategory(categoryId, play);
        return null;
    }

    public void GetAnimationOutputs(CharacterSkinHandler character, SkinData shoes, out string play, out string stop)
    {
        var (regular, heels) = character.CharacterRigTypeId == CharacterCustomisationConsts.Male
            ? (maleRegularShoesTypeAnimation, maleHighHeelsTypeAnimation)
            : (femaleRegularShoesTypeAnimation, femaleHighHeelsTypeAnimation);
        (play, stop) = shoes.additionalArgs.GetValueOrDefault("shoesType") == "regular" ? (regular, heels) : (heels, regular);
    }
}
