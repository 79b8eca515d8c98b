using Backend.Client;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using static Veyra.CharacterCreator.CharacterCustomisationConsts;

namespace Veyra.CharacterCreator;

/// <summary>The records of the characters file and the styles file. Their maps keep the file's order, on which ids depend.</summary>
public static class JsonSaveDataClasses
{
    [JsonConverter(typeof(SerialisableColourConverter))]
    public sealed class SerialisableColour
    {
        public float r, g, b, a;

        public SerialisableColour() { }

        public SerialisableColour(float r, float g, float b, float a) => (this.r, this.g, this.b, this.a) = (r, g, b, a);

        public SerialisableColour(SerialisableColour other) : this(other.r, other.g, other.b, other.a) { }

        public static implicit operator Color(SerialisableColour colour) => new(colour.r, colour.g, colour.b, colour.a);

        public static implicit operator SerialisableColour(Color colour) => new(colour.r, colour.g, colour.b, colour.a);
    }

    /// <summary>What is worn in one slot.</summary>
    public sealed class SkinData
    {
        /// <summary>The full name of a skin of the skeleton, such as "Tops/F-top-03".</summary>
        public string skinName = None;
        public string materialOverride = None;
        public SerialisableColour tintColour = Color.White;
        public Dictionary<string, string> additionalArgs = [];

        public SkinData() { }

        public SkinData(SkinData? other)
        {
            if (other is null) return;
            (skinName, materialOverride, tintColour) = (other.skinName, other.materialOverride, new(other.tintColour));
            additionalArgs = new(other.additionalArgs ?? []);
        }
    }

    /// <summary>An actor in the story, or a look that a new player can start with.</summary>
    public sealed class Character
    {
        public string characterName = "";
        public string rigTypeId = Female;
        public Dictionary<string, SkinData> appliedSkinsPerCustomisationCategory = [];
    }

    /// <summary>The root of the characters file.</summary>
    public sealed class CharactersSaveDataClass
    {
        public List<Character> characters = [];
    }

    /// <summary>A style: something to wear, with skins for one or more slots.</summary>
    public class StyleCustomisationItemsContents
    {
        public int displayNameLocId;
        public bool showStyleInGame, showStyleInFTUE;

        /// <summary>Never sold and never free: it comes in a bundle.</summary>
        public bool isBundleItem;

        /// <summary>The price, from which the server makes the catalogue's item. The game reads it from the catalogue.</summary>
        public string currencyType = "";
        public int currencyCost;
        public Dictionary<string, SkinData> styleSkinValues = [];
        public string description = "";

        public StyleCustomisationItemsContents() { }

        public StyleCustomisationItemsContents(StyleCustomisationItemsContents other)
        {
            (displayNameLocId, showStyleInGame, showStyleInFTUE) = (other.displayNameLocId, other.showStyleInGame, other.showStyleInFTUE);
            (isBundleItem, currencyType, currencyCost) = (other.isBundleItem, other.currencyType, other.currencyCost);
            styleSkinValues = other.styleSkinValues.ToDictionary(slot => slot.Key, slot => new SkinData(slot.Value));
            description = other.description;
        }

        public string GetStyleId() => GarmentIds.StyleOf(styleSkinValues.Values.Select(skin => skin.skinName));

        /// <summary>Whether this is its id, without building that. The characters between the names aren't checked.</summary>
        public bool CompareStyleID(string styleId)
        {
            int at = 0;
            foreach (var skin in styleSkinValues.Values)
            {
                if (string.IsNullOrEmpty(skin.skinName)) continue;
                var name = ShortName(skin.skinName);
                if (at > styleId.Length || !styleId.AsSpan(at).StartsWith(name)) return false;
                at += name.Length + 1;
            }
            return at == styleId.Length + 1;
        }
    }

    public sealed class ColourPreset
    {
        public bool showInFTUE;
        public bool showInGame = true;
        public SerialisableColour colourValue = Color.White;

        public void Copy(ColourPreset other) =>
            (showInFTUE, showInGame, colourValue) = (other.showInFTUE, other.showInGame, new(other.colourValue));
    }

    public sealed class MaterialPreset
    {
        public string materialName = "";
        public bool showInFTUE;
        public bool showInGame = true;
        public SerialisableColour displayColour = Color.White;

        public void Copy(MaterialPreset other)
        {
            (materialName, showInFTUE, showInGame) = (other.materialName, other.showInFTUE, other.showInGame);
            displayColour = new(other.displayColour);
        }
    }

    public sealed class StylesListPerCustomisationCategory
    {
        public Dictionary<string, List<StyleCustomisationItemsContents>> stylesPerCustomisationCategory = [];
    }

    public sealed class ColourPresetsPerCustomisationCategory
    {
        public Dictionary<string, List<ColourPreset>> colourPresetsPerCustomisationCategory = [];
    }

    public sealed class MaterialPresetsPerCustomisationCategory
    {
        public Dictionary<string, List<MaterialPreset>> materialPresetsPerCustomisationCategory = [];
    }

    /// <summary>One rig's styles and swatches.</summary>
    public sealed class StylesSaveDataClass
    {
        public StylesListPerCustomisationCategory stylesContentsSaveData = new();
        public ColourPresetsPerCustomisationCategory colourPresetsSaveData = new();
        public MaterialPresetsPerCustomisationCategory materialPresetsSaveData = new();

        public IReadOnlyList<StyleCustomisationItemsContents> StylesOf(string categoryId) =>
            stylesContentsSaveData.stylesPerCustomisationCategory.GetValueOrDefault(categoryId) ?? [];

        public IReadOnlyList<ColourPreset> ColoursOf(string categoryId) =>
            colourPresetsSaveData.colourPresetsPerCustomisationCategory.GetValueOrDefault(categoryId) ?? [];

        public IReadOnlyList<MaterialPreset> MaterialsOf(string categoryId) =>
            materialPresetsSaveData.materialPresetsPerCustomisationCategory.GetValueOrDefault(categoryId) ?? [];
    }

    /// <summary>The root of the styles file.</summary>
    public sealed class StylesSaveDataClassPerRig
    {
        public Dictionary<string, StylesSaveDataClass> saveDataPerRig = [];
    }
}

/// <summary>Writes a colour as "RRGGBBAA". Reads that, and the older form with four members; anything else is transparent black.</summary>
public sealed class SerialisableColourConverter : JsonConverter
{
    public override bool CanConvert(Type objectType) => true;

    public override void WriteJson(JsonWriter writer, object? value, JsonSerializer serializer)
    {
        var colour = (JsonSaveDataClasses.SerialisableColour)value!;
        writer.WriteValue($"{Byte(colour.r):X2}{Byte(colour.g):X2}{Byte(colour.b):X2}{Byte(colour.a):X2}");
    }

    public override object ReadJson(JsonReader reader, Type objectType, object? existingValue, JsonSerializer serializer) => Read(reader);

    static JsonSaveDataClasses.SerialisableColour Read(JsonReader reader) =>
        JToken.Load(reader) switch
        {
            JValue { Value: string text } when Color.TryParse(text, out var colour) => (JsonSaveDataClasses.SerialisableColour)colour,
            JObject parts => new(Part(parts["r"]), Part(parts["g"]), Part(parts["b"]), Part(parts["a"])),
            _ => new(),
        };

    static int Byte(float part) => (int)Math.Clamp(MathF.Round(part * 255), 0, 255);

    /// <summary>The older form always wrote fractions: a whole number counts as missing.</summary>
    static float Part(JToken? part) => part?.Type == JTokenType.Float ? (float)part : 0;
}
