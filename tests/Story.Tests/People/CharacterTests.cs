using System.Numerics;
using Larkspur.Events;
using Larkspur.GameFramework;
using Veyra.CharacterCreator;
using Veyra.Events;
using Veyra.Server;
using static Veyra.CharacterCreator.CharacterSkinHandler.OneShotAnimationResolution;
using static Veyra.CharacterCreator.CustomisationSlotCategory;

namespace Veyra.Tests.People;

public sealed class CharacterTests : PlayedGameTest
{
    static CharacterPoolService Pool => Service.Get<CharacterPoolService>();

    static CharacterCustomisationService Styles => Service.Get<CharacterCustomisationService>();

    static VeyraCharacterSkinHandler Show(string? actor)
    {
        var character = Await(Pool.GetCharacter(Vector3.One, Layer.Characters, new SceneObject("Place").Transform));
        Await(character.LoadCharacterSkin(actor));
        character.ShowCharacter();
        return character;
    }

    /// <summary>The name of the picture in a slot of the skeleton.</summary>
    static string? Picture(CharacterSkinHandler character, string slot)
    {
        var skeleton = character.SkeletonAnimation.Skeleton!;
        skeleton.Pose(character.SkeletonAnimationState!);
        return skeleton.PictureOf(skeleton.Data.Rig.IndexOfSlot(slot))?.Address.Split('/')[^1];
    }

    static string Playing(CharacterSkinHandler character) =>
        character.SkeletonAnimationState!.GetCurrent(0)!.Animation!.Name.Split("Anim_")[^1];

    static StyleData Style(string id) =>
        Styles.GetStyleDataFromStyleId(id, out _, out _, out var style) ? style : throw new ArgumentException(id);

    [Fact]
    public void Clothes_hide_or_adapt_to_each_other_and_are_kept_separately_for_each_rig()
    {
        StartGame(new Player());
        var player = Show(null);
        Await(player.ShowPreviewStyle(["F-top-04", "F-eye-smooth-white", "F-eye-natural-eyelashes-3", "F-hat-03_F-hathair-01"]));
        player.SkeletonAnimationState!.Clock = 0;
        Assert.Equal(("lashes.long", "eyelid.smooth", "hair-front.ponytail@hat"),
            (Picture(player, "lashes"), Picture(player, "eyelid"), Picture(player, "hair-front")));
        var before = player.CreateRestorePointForCurrentSkinChoices();

        // The twin of a man's style, and in its own colour.
        Await(player.ShowPreviewStyle(before, ["M-outfit-05b"]));
        Assert.Equal(("outfit.gown.torso-over", null), (Picture(player, "top-over"), Picture(player, "trouser-upper-near")));
        Await(player.ShowPreviewStyle(before, ["F-bottom-02", "F-no-such-style"]));
        Assert.Contains(Log, line => line.Message.Contains("Style [F-no-such-style] was not found"));
        Await(player.RestoreSkinsViaRestorePoint(before));
        Assert.Equal(("top.blazer.torso-over", "bottom.trousers.hips"), (Picture(player, "top-over"), Picture(player, "bottom")));

        Await(player.AddSkin(ClothingOutfit, new() { skinName = "Outfits/F-outfit-01" }));
        Await(player.RemoveSkin(ClothingOutfit));
        Assert.Equal(("top.shirt.torso", "bottom.trousers.hips"), (Picture(player, "top-tucked"), Picture(player, "bottom")));

        player.FlipCharacterHorizontally();
        Await(player.SetCharacterRigType("Male"));
        Assert.Equal(("hair-front.quiff", -1), (Picture(player, "hair-front"), player.SkeletonAnimation.Skeleton!.ScaleX));
        Await(player.SetCharacterRigType("Female"));
        Assert.Equal("hat.beret", Picture(player, "hat"));
    }

    [Fact]
    public void The_player_is_dressed_even_if_the_saved_look_is_damaged_or_names_a_missing_style()
    {
        StartGame(new Player());
        string key = CharacterSkinSaveData.GetSaveKey(VeyraCharacterSkinHandler.PlayerCharacterID);
        foreach (string stored in (string[])["{ not json", """{ "skinDetailsDict": { "ClothingTop": { "skinName": "Tops/F-top-99" } } }"""])
        {
            SaveData.SetString(key, stored);
            CharacterSkinSaveData.ClearSkinDataCache();
            Assert.Equal("top.shirt.torso", Picture(Show(null), "top-tucked"));
        }
    }

    [Fact]
    public void Gestures_end_once_and_can_be_chained_and_pooled_characters_are_reset()
    {
        StartGame(new Player());
        var nora = Show("nora");
        Assert.Equal(("Idle_Heavy_NoraV", "perfume"), (Playing(nora), Picture(nora, "prop")));
        nora.PlayBodyMoodAnimation(nora.AnimationPath("Sad"));
        var ended = new List<string>();
        nora.PlayOneShotAnimation(nora.AnimationPath("Nod"), ReturnToDefaultAnimations, () =>
        {
            ended.Add(Playing(nora));
            nora.PlayOneShotAnimation(nora.AnimationPath("Wave"), PauseOnLastFrame, () => ended.Add(Playing(nora)));
        });
        Step(2);
        Assert.Equal("mouth@sad", Picture(nora, "mouth"));
        Step(30);
        Assert.Equal(["Sad", "Wave"], ended);

        Await(nora.ShowPreviewStyle(["F-bag-01"]));
        Assert.Equal("Sad_wBag", Playing(nora));
        nora.Opacity = 0.2f;
        nora.SetBrightness(0.5f);
        nora.FlipCharacterHorizontally();
        Pool.ReleaseCharacter(nora);

        var kit = Show("kit");
        Assert.Same(nora, kit);
        Assert.Equal(
            ("Idle_Regular", 1, 1, 1), (Playing(kit), kit.Opacity, kit.MeshRenderer.Brightness, kit.SkeletonAnimation.Skeleton!.ScaleX));
        Assert.Equal((null, new Vector2(0.93f, 0.94f)), (Picture(kit, "bag"), kit.SkeletonAnimation.Skeleton.Build));
    }

    [Fact]
    public void Scenes_can_show_people_and_a_cat_but_refuse_to_load_a_character_twice()
    {
        StartGame(new Player());
        var actors = Service.Get<NarrativeCharactersService>();
        var place = new SceneObject("Left").AddComponent<NarrativeCharacterContainer>();
        Await(actors.LoadAllCharacters(["maren", "SpriteChar_hearsay"], ["F-top-03", "M-top-03b"]));
        place.ShowCharacter("maren");
        place.ShowCharacter("SpriteChar_hearsay");
        Assert.False(actors.GetCharacter("maren").IsVisible);
        place.CurrentCharacter.PlaySpriteCharacterAnimation("Happy");
        var seen = place.GetComponentsInChildren<Visual>().Single(visual => visual.IsActiveAndEnabled);
        Assert.Equal(("hearsay.happy", 600), (((SpriteRenderer)seen).Sprite!.Name, MathF.Round(seen.WorldBounds!.Value.Width)));

        var twice = actors.LoadAllCharacters(["kit", "kit"], []);
        Assert.Contains("multiple characters with the same id: kit", Assert.Throws<InvalidOperationException>(() => Await(twice)).Message);
        Assert.False(place.HasCharacter);
        actors.UnloadAllCharacters();
        Assert.Empty(actors.GetComponentsInChildren<VeyraCharacterSkinHandler>(includeInactive: true));
    }

    [Fact]
    public void Styles_are_owned_on_sale_or_locked_and_goals_only_ask_for_those_on_sale()
    {
        string[] glasses = ["03", "04", "05", "06", "07"];
        string[] hats = ["03", "04", "05", "06", "07"];
        var owned = glasses.Select(number => $"StylItm-AccessoryEyewear-M-glasses-{number}b")
            .Concat(hats.Select(number => $"StylItm-AccessoryHat-F-hat-{number}_F-hathair-01"));
        StartGame(new Player { Chapter = 2, Coins = 150, Items = owned.ToDictionary(id => id, _ => 1) });
        string Standing(string id) =>
            Style(id) is var style && style.IsOwned()
                ? "owned" : style.IsLocked() ? "locked" : style.Purchasable() ? "on sale"
                : "too dear";
        string[] styles = ["F-top-01", "F-glasses-03", "F-top-03", "F-top-04", "M-top-11b", "F-top-12", "M-top-12b", "F-top-14"];
        Assert.Equal(["owned", "owned", "on sale", "too dear", "on sale", "locked", "locked", "locked"], styles.Select(Standing));
        Assert.Equal(("GM", 15), (Style("F-outfit-09").PurchaseCurrencyType, Style("F-outfit-09").PurchaseCost));

        // Only locked hats are left.
        string[] slots = ["AccessoryEyewear", "AccessoryHat", "ClothingTop"];
        Assert.Equal([false, false, true], slots.Select(Styles.HasItemAvailableForPurchase));
        Style("F-top-04").NeedsNotificationMark = true;
        Assert.Equal((true, false), (Styles.HasNewStyleItemsToShow(), Styles.HasPurchasableStyleItems("Female")));
    }

    [Fact]
    public void Portraits_show_the_saved_look_and_released_style_icons_are_destroyed()
    {
        StartGame(new Player());
        byte[] Pixels(Sprite? sprite) => ((BitmapPicture)sprite!.Picture).ToPng();
        var headshots = Service.Get<HeadShotRenderService>();
        var old = headshots.HeadshotSprites[HeadShotRenderService.HeadshotType.Idle];
        byte[] before = Pixels(old);
        var player = Show(null);
        Await(player.ShowPreviewStyle(["F-hair-08"]));
        player.SaveCharacterSkinsData();
        EventManager.Fire(this, new CustomisationSavedEvent { SelectedItems = "" });
        StepUntil(() => old.IsDestroyed);
        Assert.NotEqual(before, Pixels(headshots.HeadshotSprites[HeadShotRenderService.HeadshotType.Idle]));

        // The same icon whatever was drawn in between and whenever: no blinking, no breathing.
        var icons = Service.Get<StyleIconRenderService>();
        var first = Await(icons.RenderStyleIcon(["F-hair-02"], Hair, 64));
        Assert.NotNull(Await(icons.RenderStyleIcon(ServerService.GetCatalogItem("StylItm-AccessoryBag-M-bag-01b")!)));
        var prize = ServerService.CatalogItems.First(item => item.BundleItems.Any(held => held.Id.StartsWith("StylItm")));
        Await(icons.RenderCharacterBundleStyleIcon(prize));
        foreach (var figure in icons.GetComponentsInChildren<SkeletonAnimation>(includeInactive: true)) figure.State!.Clock = 2.95;
        Assert.Equal(Pixels(first), Pixels(Await(icons.RenderStyleIcon(["F-hair-02"], Hair, 64))));

        var late = Task.WhenAll(icons.RenderEmptyMannequin(ClothingTop), icons.RenderStyleIcon(["F-top-03"], ClothingTop));
        icons.ReleaseAllTextures();
        Assert.Null(Await(late)[1]);
        Assert.True(first!.IsDestroyed);
        Assert.Null(Await(icons.RenderStyleIcon(["F-no-such-style"], Hair)));
    }
}
