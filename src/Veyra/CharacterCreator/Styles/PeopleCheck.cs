using Larkspur.Localisation;
using Newtonsoft.Json;
using Veyra.StoryScenes;
using static Veyra.CharacterCreator.CharacterCustomisationConsts;
using static Veyra.CharacterCreator.JsonSaveDataClasses;

namespace Veyra.CharacterCreator;

/// <summary>Finds styles and actors that can't be worn, sold or named as they are written, and moods that a figure can't show.</summary>
sealed class PeopleCheck : IContentCheck
{
    const string Config = "people/customisation", Characters = "people/CreatorCharacters", Styles = "people/CreatorStylesContents";

    readonly List<ContentException> faults = [];
    CharacterCustomisationConfig config = null!;

    public IEnumerable<ContentException> Check()
    {
        if (!ContentCatalogue.Has<CharacterCustomisationConfig>(Config)) return [];
        config = ContentCatalogue.Load<CharacterCustomisationConfig>(Config);
        CheckCharacters(Read<CharactersSaveDataClass>(Characters).characters);
        CheckStyles(Read<StylesSaveDataClassPerRig>(Styles));
        foreach (var rig in AllRigTypes) CheckMoods(config.GetRigDataInfo(rig));
        return faults;
    }

    /// <summary>"Idle" is the default pose. On stage, any other missing mood falls back to it, so nobody would notice.</summary>
    void CheckMoods(CharacterCustomisationConfig.CharacterRigData rig)
    {
        if (rig.skeletonDataAsset is not { } skeleton) return;
        foreach (string mood in Enum.GetNames<ActorMood>().Except([nameof(ActorMood.Idle)]))
            if (skeleton.FindAnimation(rig.animationPathIdentifier + mood) is null)
                faults.Add(new($"Scenes may ask for the mood {mood}: add it to this figure's motions.", skeleton.Address + ".json"));
    }

    void CheckCharacters(List<Character> characters)
    {
        foreach (var character in characters)
        {
            void Report(string fault) => Add(Characters, $"\"{character.characterName}\"", $"{character.characterName} {fault}");
            if (characters.Find(other => other.characterName == character.characterName) != character) Report("is there twice.");
            CheckSkins(character.rigTypeId, character.appliedSkinsPerCustomisationCategory, Report);
        }
    }

    void CheckStyles(StylesSaveDataClassPerRig file)
    {
        var texts = ReadTexts();
        var known = new Dictionary<string, StyleCustomisationItemsContents>();
        foreach (var (rigId, ofRig) in file.saveDataPerRig)
            foreach (var (slot, styles) in ofRig.stylesContentsSaveData.stylesPerCustomisationCategory)
                foreach (var style in styles)
                {
                    string id = style.GetStyleId();
                    void Report(string fault) => Add(Styles, $"/{id.Split('_')[0]}\"", $"The style {id} {fault}");
                    CheckSkins(rigId, style.styleSkinValues, Report);
                    if (!style.styleSkinValues.ContainsKey(slot)) Report($"is listed under {slot}, but has no skin for that slot.");
                    if (style.showStyleInGame && !texts.ContainsKey(style.displayNameLocId))
                        Report($"has a displayNameLocId that no table has: {NameFor(style.description, texts)}");
                    if (!known.TryAdd(id, style)) Report("is there twice.");
                    var twin = known.GetValueOrDefault(CharacterCustomisationService.GetUnisexOptionVariant(id), style);
                    if (PriceOf(twin) != PriceOf(style)) Report("has a different price from its twin, though one purchase buys both.");
                }
        if (known.Count > 0) CheckOutfits(known.Keys);
    }

    void CheckOutfits(ICollection<string> styles)
    {
        foreach (var (name, outfit) in ContentCatalogue.Load<StoryOutfits>(StoryNames.OutfitsAddress).outfits)
            foreach (string id in outfit.female.Values.Concat(outfit.male.Values).Where(id => !styles.Contains(id)))
                faults.Add(ContentCheck.FaultOf(outfit, $"{name} is made of {id}, which isn't a style.{NearestName.Suggest(id, styles)}"));
    }

    /// <summary>Nobody can work out the number of a row by hand.</summary>
    static string NameFor(string english, Dictionary<int, string[]> texts)
    {
        if (string.IsNullOrWhiteSpace(english)) return "write its English name as its \"description\", and this check says the number.";
        var row = texts.Values.FirstOrDefault(cells => cells[0].StartsWith("Style_", StringComparison.Ordinal) && cells[1] == english);
        string id = row?[0] ?? StyleNames.UsualId(english);
        return (row is null ? $"add the row {id} to texts/styles.tsv, and " : "") + $"write {LocID.HashOf(id)}, which is {id}.";
    }

    /// <summary>The rows of all text tables, by the hashes of their ids.</summary>
    internal static Dictionary<int, string[]> ReadTexts()
    {
        var texts = new Dictionary<int, string[]>();
        foreach (var table in ContentCatalogue.FindLocationsAsync("Texts").GetAwaiter().GetResult())
            foreach (string row in ContentCatalogue.Load<string>(table.PrimaryKey).Split('\n'))
                if (row.Split('\t') is { Length: > 1 } cells) texts.TryAdd(LocID.HashOf(cells[0]), cells);
        return texts;
    }

    void CheckSkins(string rigId, Dictionary<string, SkinData> skins, Action<string> report)
    {
        if (config.GetRigDataInfo(rigId).skeletonDataAsset is not { } skeleton)
        {
            report($"has the rig \"{rigId}\": write {Female} or {Male}.");
            return;
        }
        foreach (var (slot, skin) in skins.Where(entry => IsValidSkinName(entry.Value?.skinName)))
        {
            string folder = config.GetCustomisationData(slot).GetPathIdentifier(rigId);
            if (folder.Length == 0) report($"has the slot \"{slot}\", which {Config}.json doesn't know.");
            else if (skeleton.FindSkin(skin.skinName) is null)
                report($"wears {skin.skinName}, which isn't a skin in {skeleton.Address}.json.");
            else if (skin.tintColour.a == 0) report($"has a tintColour for {slot} that can't be seen: write RRGGBBAA, such as B8324AFF.");
            else if (!skin.skinName.StartsWith(folder, StringComparison.Ordinal))
                report($"wears {skin.skinName} as {slot}, whose skins lie in {folder}.");
        }
    }

    T Read<T>(string address) where T : new()
    {
        // The game ignores members it doesn't know. Here they are typos.
        var strict = new JsonSerializerSettings { MissingMemberHandling = MissingMemberHandling.Error };
        try { return JsonConvert.DeserializeObject<T>(ContentCatalogue.Load<string>(address), strict) ?? new(); }
        catch (JsonException error)
        {
            int line = (error as JsonReaderException)?.LineNumber ?? (error as JsonSerializationException)?.LineNumber ?? 0;
            faults.Add(new(error.Message, address + ".json", line));
            return new();
        }
    }

    /// <param name="landmark">A text that the first faulty line contains.</param>
    void Add(string address, string landmark, string fault)
    {
        int line = Array.FindIndex(ContentCatalogue.Load<string>(address).Split('\n'), text => text.Contains(landmark));
        faults.Add(new(fault, address + ".json", line + 1));
    }

    internal static string PriceOf(StyleCustomisationItemsContents style) =>
        style.isBundleItem ? "a prize" : style.currencyCost == 0 ? "free" : $"{style.currencyCost} {style.currencyType}";
}
