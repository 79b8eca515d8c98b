using System.Numerics;
using Newtonsoft.Json.Linq;
using Veyra.CharacterCreator;
using static Veyra.CharacterCreator.CharacterCreatorMenu;
using static Veyra.CharacterCreator.CustomisationSlotCategory;
using static Veyra.CharacterCreator.JsonSaveDataClasses;

namespace Veyra.Tests.People;

/// <summary>Uses the authoring tool with the pointer, on a copy of the content.</summary>
public sealed class CreatorTests : DressingTest
{
    const string Styles = "people/CreatorStylesContents.json", Characters = "people/CreatorCharacters.json", Names = "texts/styles.tsv";

    readonly string content = GameContent.Copy();

    static List<StylesButton> StyleButtons => Shown<StylesButton>();

    static Button Confirm => Find("Confirm").GetComponent<Button>()!;

    StylesSaveDataClass Written =>
        CreatorFiles.Read<StylesSaveDataClassPerRig>(Read(Styles)).saveDataPerRig[CharacterModel.CharacterRigTypeId];

    IEnumerable<string> Errors => Log.Where(line => line.Kind > LogKind.Warning).Select(line => line.Message);

    [Fact]
    public void New_artwork_becomes_a_named_style_sold_in_the_wardrobe()
    {
        foreach (string piece in Directory.GetFiles(PathOf("art/people/female"), "top.blazer.*", SearchOption.AllDirectories))
            File.Copy(piece, Path.Combine(Path.GetDirectoryName(piece)!, Path.GetFileName(piece).Replace("top.blazer.", "top.90.")));
        OpenTool();
        OpenSlot(ClothingTop);
        Use("Add");
        Edit(StyleButtons[^1]);
        Use("InGame");
        Assert.False(Confirm.Interactable);
        Type("English", "Velvet coat");
        Type("German", "Samtmantel");
        Type("Cost", "1 20 coins");
        Use("Colour");
        Type("Code", "1f7a68");
        Use("Confirm");
        Snap("creator-style");
        Use("Confirm");
        Assert.EndsWith("\nStyle_VelvetCoat\tVelvet coat\tVelvet coat\tSamtmantel\tVelvet coat\tVelvet coat\n", Read(Names));
        Assert.Equal(4 + 3, Read(Styles).Count(sign => sign == '\n') - Original(Styles).Count(sign => sign == '\n'));
        Assert.Empty(Errors);

        CloseGame();
        ContentCatalogue.Open(content);
        Assert.Empty(new PeopleCheck().Check());
        ComeHome(new() { Chapter = 2, Level = 14, Coins = 200 });
        Click(Texts("Wardrobe").Single().GetComponentInParent<Selectable>()!);
        Rest();
        Click("Clothes");
        OpenTab(ClothingTop);
        Click(Item("F-top-90"));
        Rest();
        Snap("creator-in-wardrobe");
        Assert.NotEmpty(Texts("Velvet coat"));
        Assert.Equal(Color.Parse("#1F7A68"), Figure.GetPartColour(ClothingTop));
        Dresser.UI_PurchaseClicked();
        Rest();
        Assert.True(Item("F-top-90").StyleData.IsOwned());
        Assert.Equal(80, User.Currency.Coins);
    }

    [Fact]
    public void Saving_every_style_and_character_unchanged_leaves_the_files_identical()
    {
        OpenTool();
        foreach (string rig in (string[])["Man", "Woman"])
        {
            Use(rig);
            foreach (var slot in Shown<CustomisationCategoryButton>())
            {
                slot.UI_CustomisationCategoryButtonClicked();
                // Hats are the styles with a linked slot, which some of them omit.
                var styles = StyleButtons.Where(button => button.Style != null);
                foreach (var button in styles.Take(slot.Name.EndsWith(nameof(AccessoryHat)) ? int.MaxValue : 1))
                {
                    while (Instance.CurrentlyOpenPopupMenuType is null) button.UI_StyleButtonClicked();
                    if (slot.Name.EndsWith(nameof(AccessoryHat))) Shown<EditStylesPopupWindow>().Single().UI_OnValuesModified();
                    Assert.True(Confirm.Interactable);
                    Confirm.Click();
                }
            }
        }
        foreach (var character in CreatorFiles.Read<CharactersSaveDataClass>(Read(Characters)).characters)
        {
            Await(Instance.LoadCharacter(character));
            Instance.SaveCharacter(character.characterName);
        }
        Assert.All([Styles, Characters, Names], file => Assert.Equal(Original(file), Read(file)));
        Assert.Empty(Errors);
    }

    [Fact]
    public void Styles_can_be_tried_on_reordered_and_deleted_but_an_invalid_one_cannot_be_saved()
    {
        OpenTool();
        OpenSlot(AccessoryHat);
        List<string> Ids() => [.. Written.StylesOf(nameof(AccessoryHat)).Select(style => style.GetStyleId())];
        var ids = Ids();
        Use(StyleButtons[1]);
        Step(20, 0.02f);
        Snap("creator-hats");
        Assert.Equal("HatHair/F-hathair-02", CharacterModel.GetSkinNameForCustomisationCategory(HatHair));
        Use("ReorderLeft");
        Assert.Equal(ids, Ids());
        Use("ReorderRight");
        Assert.Equal([ids[1], ids[0], .. ids[2..]], Ids());

        Edit(StyleButtons[1]);
        Use("Part/Previous");
        Assert.False(Confirm.Interactable);
        Use("Part/Next");
        Type("Cost", "5");
        Assert.True(Confirm.Interactable);
        Use("Currency/Next");
        Assert.False(Confirm.Interactable);
        Press(Key.Escape);
        Assert.Equal((null, 0), (Instance.CurrentlyOpenPopupMenuType, StyleButtons[1].Style!.currencyCost));

        Edit(StyleButtons[1]);
        Use("Delete");
        Assert.Equal([ids[0], .. ids[2..]], Ids());
        Assert.Equal(Ids(), StyleButtons.Skip(1).Select(button => button.Style!.GetStyleId()));
        Use(StyleButtons[1]);
        Use(StyleButtons[0]);
        Assert.False(CharacterModel.IsWearingSkin(AccessoryHat) || CharacterModel.IsWearingSkin(HatHair));
    }

    [Fact]
    public void A_swatch_takes_a_picked_or_palette_colour_and_cancelling_restores_the_old_one()
    {
        OpenTool();
        OpenSlot(Face);
        Color Stored() => Written.ColoursOf(nameof(Face))[2].colourValue;
        var before = Stored();
        Edit(Shown<ColourPresetButton>()[2]);
        Use("Colour");
        Point(Find("Hue").Rect!, new(1 / 3f, 0.5f));
        Point(Find("Square").Rect!, new(0.5f, 0.8f));
        Snap("creator-picker");
        var picked = CharacterModel.GetPartColour(Nose);
        Assert.True(Vector3.Distance(new(0.4f, 0.8f, 0.4f), new(picked.r, picked.g, picked.b)) < 0.02f, $"{picked}");
        Use("Keep");
        Use("Confirm");
        Use("Cancel");
        Assert.Equal(before, CharacterModel.GetPartColour(Face));
        Assert.Equal(before, (Color)Shown<ColourPresetButton>()[2].Preset.colourValue);

        string palette = File.ReadAllText(Path.Combine(AppFolders.Data, "palette.json"));
        Assert.Equal(["r", "g", "b", "a"], JObject.Parse(palette)["colours"]![0]!.Cast<JProperty>().Select(member => member.Name));
        CloseGame();
        OpenTool();
        OpenSlot(Face);
        Edit(Shown<ColourPresetButton>()[2]);
        Use("Colour");
        Use("ShowPalettes");
        Snap("creator-palettes");
        var colours = Shown<ColourItem>();
        Use(colours[^1]);
        foreach (var colour in (ColourItem[])[colours[0], colours[^1]]) Point(colour.Object.Rect!, new(0.5f), PointerButton.Secondary);
        Assert.Equal(colours[..^1], Shown<ColourItem>());
        Use("Confirm");
        Snap("creator-swatch");
        Use("Confirm");
        Assert.Equal(picked, Stored());
    }

    [Fact]
    public void A_slot_that_uses_materials_offers_material_swatches()
    {
        File.WriteAllText(PathOf("people/dyes.json"), """
            { "assets": {
              "Copper": { "class": "Material", "colors": { "_ColorTint": "#B87333" } },
              "Ash": { "class": "Material", "shader": "Grey", "numbers": { "_Amount": 1 } } } }
            """);
        File.WriteAllText(PathOf("people/customisation.json"), Read("people/customisation.json").Replace("\"shorthandName\": \"Hair\",", """
            "swatchesType": "UseMaterialSwatches", "assignableSwatchMaterials": ["people/dyes/Copper", "people/dyes/Ash"],
            """));
        OpenTool();
        OpenSlot(Hair);
        Assert.Empty(Shown<ColourPresetButton>());
        Edit(Shown<MaterialPresetButton>()[0]);
        Assert.Equal("Copper", CharacterModel.GetPartMaterialName(Hair));
        Use("Material/Next");
        Use("InGame");
        Snap("creator-material");
        Use("Confirm");
        Assert.Equal([("Ash", false), ("Ash", true)], Written.MaterialsOf(nameof(Hair)).Select(one => (one.materialName, one.showInGame)));
    }

    [Fact]
    public void Characters_are_loaded_saved_renamed_and_deleted()
    {
        OpenTool();
        List<Character> Cast() => CreatorFiles.Read<CharactersSaveDataClass>(Read(Characters)).characters;
        LoadCharacterCard Card(string name) => Shown<LoadCharacterCard>().Single(card => card.Character.characterName == name);
        OpenSlot(AccessoryHat);
        Use(StyleButtons[1]);
        Use("Load");
        Assert.False(Confirm.Interactable);
        Use(Card("maren"));
        Snap("creator-load");
        Use("Confirm");
        Assert.False(CharacterModel.IsWearingSkin(AccessoryHat));
        OpenSlot(AccessoryHat);
        Use(StyleButtons[3]);

        Use("Save");
        Use("Confirm");
        Snap("creator-overwrite");
        Press(Key.Escape);
        Assert.Equal(Original(Characters), Read(Characters));
        Type("Name", "twin");
        Assert.Equal(Cast()[0].appliedSkinsPerCustomisationCategory.Count + 2, Cast()[^1].appliedSkinsPerCustomisationCategory.Count);
        Use("Man");
        Use("Save");
        Use("Confirm");
        Use("Confirm");
        Assert.Equal(("twin", "Male"), (Cast()[^1].characterName, Cast()[^1].rigTypeId));

        Use("Load");
        Use(Card("twin").Transform.Find("Rename")!.Object.GetComponent<Button>()!);
        Snap("creator-rename");
        Type("Line", "brother");
        Assert.Equal("brother", Cast()[^1].characterName);
        Use(Card("brother").Transform.Find("Delete")!.Object.GetComponent<Button>()!);
        Use("Confirm");
        Assert.Equal(Original(Characters), Read(Characters));
        Assert.Equal(Cast().Count, Shown<LoadCharacterCard>().Count);
        Assert.Empty(Errors);
    }

    [Fact]
    public void The_creator_keeps_the_pose_when_styles_change_and_the_background_after_a_restart()
    {
        OpenTool();
        string Playing() => CharacterModel.SkeletonAnimationState!.GetCurrent(0)!.Animation!.Name;
        Use("Animations");
        Use("Animation/Next");
        Assert.EndsWith("Idle_Regular", Playing());
        Use("Pose/Next");
        Use("Pose/Next");
        Use("Near");
        Snap("creator-animations");
        OpenSlot(Hair);
        Use(StyleButtons[3]);
        Assert.EndsWith("Idle_02", Playing());
        Use("NextBackground");
        var background = Find("Background").GetComponent<Image>()!.Sprite!.Name;
        CloseGame();
        OpenTool();
        Assert.Equal(background, Find("Background").GetComponent<Image>()!.Sprite!.Name);
    }

    [Fact]
    public void A_progress_popup_cannot_be_closed_until_its_work_is_done()
    {
        OpenTool();
        var (progress, isAnswered) = (0.999f, false);
        Instance.OpenPopupWindow(WindowPopupType.DialogueBoxPopup,
            new DialogueBoxPopupWindow.DialogueBoxArgs(getProgressValueFunc: () => progress,
                callbackWhenOkPressed: () => isAnswered = true));
        Press(Key.Escape);
        Assert.Empty(Shown<DialogueBoxPopupWindow>().Single().GetComponentsInChildren<Button>());
        progress = 1;
        Step();
        Use(Assert.Single(Shown<DialogueBoxPopupWindow>().Single().GetComponentsInChildren<Button>()));
        Assert.True(isAnswered);
    }

    [Theory]
    [InlineData(null)]
    [InlineData("")]
    public void The_creator_starts_empty_when_its_files_are_missing_or_empty(string? text)
    {
        foreach (string file in (string[])[Styles, Characters])
            if (text is null) File.Delete(PathOf(file));
            else File.WriteAllText(PathOf(file), text);
        OpenTool();
        OpenSlot(Hair);
        Assert.Equal(5, Shown<ColourPresetButton>().Count);
        Use("Add");
        Assert.Single(Written.StylesOf(nameof(Hair)));
        Assert.Empty(Errors);
    }

    [Fact]
    public void The_creator_names_a_file_it_cannot_read_or_write_and_loses_nothing()
    {
        File.WriteAllText(PathOf(Styles), "{ half");
        OpenTool();
        Assert.Contains(Styles, Find("Status").GetComponent<Label>()!.Text);
        Assert.Empty(Shown<Button>());
        Assert.Equal("{ half", Read(Styles));

        CloseGame();
        File.WriteAllText(PathOf(Styles), Original(Styles));
        OpenTool();
        File.Delete(PathOf(Styles));
        Directory.CreateDirectory(PathOf(Styles));
        OpenSlot(Hair);
        Use("Add");
        Assert.StartsWith($"Could not save to file \"{PathOf(Styles)}\". ", Find("Status").GetComponent<Label>()!.Text);
        Directory.Delete(PathOf(Styles));
        Use("Add");
        Assert.Equal(StyleButtons.Count, Written.StylesOf(nameof(Hair)).Count);
    }

    [Theory]
    [InlineData(Styles)]
    [InlineData(Names)]
    public void The_creator_does_not_overwrite_a_file_edited_outside_it(string file)
    {
        OpenTool();
        string byHand = Read(file).Replace("Blazer", "Jacket") + "\n";
        File.WriteAllText(PathOf(file), byHand);
        OpenSlot(ClothingTop);
        Edit(StyleButtons[1]);
        if (file == Names) Type("German", "Samtmantel");
        Type("Cost", "70");
        Use("Confirm");
        Snap("creator-changed-outside");

        Assert.Equal(byHand, Read(file));
        Assert.Contains("changed outside the tool", Assert.Single(Errors));
    }

    public override void Dispose()
    {
        base.Dispose();
        Directory.Delete(content, recursive: true);
    }

    string PathOf(string file) => Path.Combine(content, file);

    string Read(string file) => File.ReadAllText(PathOf(file));

    static string Original(string file) => File.ReadAllText(Path.Combine(GameContent.Folder, file));

    void OpenTool()
    {
        // Gives the device a folder that survives a restart.
        OpenServer();
        ContentCatalogue.Open(content);
        Screen.Resize(1920, 1080);
        ContentCatalogue.InstantiateAsync(CharacterCreatorMenu.Scene).Forget();
        Step(3, 0.01f);
        Assert.Empty(Network.Calls);
    }

    static void OpenSlot(CustomisationSlotCategory slot) => Use(Shown<CustomisationCategoryButton>()
        .Single(button => button.CustomisationCategoriesForCollection.CustomisationCategories[0] == slot));

    /// <summary>The first object with this name or path, in the front popup or else anywhere.</summary>
    static SceneObject Find(string path)
    {
        var front = Shown<TextInputWindow>().Concat<Component>(Shown<PopupWindowBase>()).FirstOrDefault(Instance);
        return Below(front.Transform).Select(parent => parent.Find(path)?.Object).First(found => found?.ActiveInHierarchy == true)!;

        static IEnumerable<Transform> Below(Transform parent) => parent.Children.SelectMany(Below).Prepend(parent);
    }

    static void Use(string path) => Point(Find(path).Rect!, new(0.5f));

    static void Use(Component button) => Point(button.Object.Rect!, new(0.5f, 0.6f));

    static void Edit(HierarchyButton button)
    {
        Use(button);
        if (Instance.CurrentlyOpenPopupMenuType is null) Use(button);
        Assert.NotNull(Instance.CurrentlyOpenPopupMenuType);
    }

    /// <summary>Replaces a field's text, and presses Enter.</summary>
    static void Type(string field, string text)
    {
        Use(field);
        InputFeed.Press(Key.Control);
        InputFeed.Press(Key.Command);
        Press(Key.A);
        InputFeed.Release(Key.Control);
        InputFeed.Release(Key.Command);
        Step(1, 0.01f);
        InputFeed.Write(text);
        Step(1, 0.01f);
        Press(Key.Enter);
        Step(2, 0.01f);
    }

    /// <param name="share">As a fraction of its width and height, from the bottom left corner.</param>
    static void Point(RectTransform at, Vector2 share, PointerButton button = PointerButton.Primary)
    {
        at.Object.GetComponentInParent<ScrollView>()?.ScrollTo(at);
        Step(1, 0.01f);
        Mouse.Click(Camera.Main!.WorldToScreen(at.TransformPoint(new(at.Rect.Min + share * at.Rect.Size, 0))), button, framesAfter: 3);
    }
}
