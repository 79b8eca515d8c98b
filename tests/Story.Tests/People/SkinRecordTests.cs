using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Veyra.CharacterCreator;
using static Veyra.CharacterCreator.JsonSaveDataClasses;

namespace Veyra.Tests.People;

public sealed class SkinRecordTests
{
    [Theory]
    [InlineData("\"FF8000FF\"", "FF8000FF")]
    [InlineData("""{ "r": 1.0, "g": 0.5, "b": 0.0, "a": 1.0 }""", "FF8000FF")]
    [InlineData("""{ "r": 1, "g": 1.0 }""", "00FF0000")]
    [InlineData("\"mauve\"", "00000000")]
    [InlineData("7", "00000000")]
    public void Colours_are_read_as_hex_or_components_and_written_as_hex(string read, string written) =>
        Assert.Equal($"\"{written}\"", JsonConvert.SerializeObject(JsonConvert.DeserializeObject<SerialisableColour>(read)));

    [Theory]
    [InlineData(@"F-Hat-03_N\A", true)]
    [InlineData(@"F-Hat-03-N\A", true)]
    [InlineData("F-Hat-03", false)]
    [InlineData("F-Hat", false)]
    [InlineData(@"F-Hat-03_N\Ab", false)]
    [InlineData("", false)]
    public void A_style_recognises_its_id_whichever_separator_is_used(string id, bool isIts)
    {
        var style = new StyleCustomisationItemsContents
        {
            styleSkinValues =
                { ["AccessoryHat"] = new() { skinName = "Hats/F-Hat-03" }, ["Hair"] = new() { skinName = "" }, ["HatHair"] = new() },
        };
        Assert.Equal((@"F-Hat-03_N\A", isIts), (style.GetStyleId(), style.CompareStyleID(id)));
    }

    [Fact]
    public void A_look_is_saved_in_its_fixed_format_with_the_skins_of_both_rigs()
    {
        var record = new CharacterSkinSaveData("Somebody", "Female", false);
        record.SetSkinDataForPart("Hair", new() { skinName = "Hair/F-hair-02" }, Color.Black);
        Assert.DoesNotContain("skinDetailsDictAdditionalRigs", record.GetSaveDataAsJson());
        record.CharacterRigTypeID = "Male";
        record.SetSkinNameForPart("Body", "Body/M-body-01");
        record.GetPartColour("AccessoryHat");
        record.SetSkinNameForPart("ClothingTop", "Tops/M-top-02b");

        string json = record.GetSaveDataAsJson();
        Assert.Equal(
            ["characterRigType", "isDebugCharacter", "skinDetailsDict", "skinDetailsDictAdditionalRigs", "ActorId",
                "CharacterRigTypeID", "SaveKey", "SkinDetailsDictForCurrentRig"],
            JObject.Parse(json).Properties().Select(member => member.Name));
        var read = CharacterSkinSaveData.FromJson(json);
        Assert.Equal(("Default", "M-body-01,,M-top-02b"), (read.ActorId, read.GetIdString()));
        Assert.Equal(Color.Black, (Color)read.skinDetailsDict["Hair"].tintColour);
        Assert.False(read.HasInvalidSaveData());
        read.skinDetailsDict["Hair"].skinName = "Hair/M-hair-02";
        Assert.True(read.HasInvalidSaveData());
    }

    [Theory]
    [InlineData("""{ "$type": "System.IO.FileInfo", "skinDetailsDict": { "Hair": { "$type": "System.Version" } } }""")]
    [InlineData("""{ "characterRigType": "Dragon", "skinDetailsDict": null, "skinDetailsDictAdditionalRigs": { "Male": null } }""")]
    [InlineData("""{ "skinDetailsDict": { "Body": null, "Hair": { "tintColour": null, "additionalArgs": null } } }""")]
    public void A_malformed_look_from_a_friend_is_read_as_a_complete_one(string json)
    {
        var record = new CharacterSkinSaveData(CharacterSkinSaveData.FromJson(json));
        Assert.Equal(("Female", 27), (record.characterRigType, record.GetIdString().Split(',').Length));
        Assert.Equal(new Color(0, 0, 1), record.GetPartColour("Iris"));
    }

    [Fact]
    public void Creator_files_are_written_back_exactly_as_they_were_read()
    {
        string Text(string name) => File.ReadAllText(Path.Combine(GameContent.Folder, "people", name)).ReplaceLineEndings("\n");
        string styles = Text("CreatorStylesContents.json"), characters = Text("CreatorCharacters.json");
        Assert.Equal(styles, CreatorFiles.Write(CreatorFiles.Read<StylesSaveDataClassPerRig>(styles)));
        Assert.Equal(characters, CreatorFiles.Write(CreatorFiles.Read<CharactersSaveDataClass>(characters)));
    }

    [Theory]
    [InlineData("F", "Makeup/F-eye-natural-makeup-3", "F-eye-round-makeup-3")]
    [InlineData("F", "Makeup/F-eye-natural-LTR-makeup-3-TEARS", "F-eye-round-LTR-makeup-3-TEARS")]
    [InlineData("F", "Makeup/F-eye-natural-FPK-makeup-12", "F-eye-round-FPK-makeup-12")]
    [InlineData("F-NPC", "Makeup/F-NPC-4-makeup", "F-NPC-4-makeup")]
    [InlineData("F", @"N\A", null)]
    public void Make_up_keeps_its_number_and_family_when_the_eye_shape_changes(string prefix, string chosen, string? worn) =>
        Assert.Equal(worn, EyeSkinHandler.MakeupFor(prefix, $"{prefix}-eye-round-", chosen));
}
