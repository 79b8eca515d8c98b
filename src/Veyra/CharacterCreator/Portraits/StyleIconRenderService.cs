using System.Numerics;
using Larkspur.GameFramework;
using Larkspur.UIPanels;
using Larkspur.Utilities;
using Veyra.Core;
using Veyra.Progression;
using Veyra.Server;
using static Veyra.CharacterCreator.CharacterCustomisationConsts;
using static Veyra.CharacterCreator.CustomisationSlotCategory;
using static Veyra.CharacterCreator.JsonSaveDataClasses;

namespace Veyra.CharacterCreator;

/// <summary>The screen on which a new player chooses a look.</summary>
public interface IFTUEStyles
{
    /// <summary>By slot and rig id.</summary>
    Dictionary<CustomisationSlotCategory, Dictionary<string, List<StyleData>>> GetApplicableStyles();
}

/// <summary>
/// Renders square icons of styles, one per frame, on a mannequin or the player's character. It owns them until it releases them
/// all. A request that is cancelled, or has nothing to show, returns null.
/// </summary>
[DependsOn(typeof(CharacterCustomisationService), typeof(ServerService), typeof(ProgressionSystemService), typeof(UIPanelService))]
public sealed class StyleIconRenderService : BaseBehaviour, IServiceAsync
{
    public sealed class CamerInfoForRig
    {
        public Vector2 cameraPosition;

        /// <summary>Half the height that the icon shows.</summary>
        public float cameraZoom;
    }

    /// <summary>The camera's position for a slot's icons.</summary>
    public sealed class StyleCameraPosition
    {
        public string StyleCategoryId = "";
        public SerialisableDictionary<string, CamerInfoForRig> cameraInfoPerRigs = [];
    }

    public const string MannequinId = "MannequinBody";

    /// <summary>The skirt that is worn in the icons of women's tops.</summary>
    const string BottomPrefix = "F-bottom-", PlainBottom = BottomPrefix + "05";

    /// <summary>An icon shows part of a figure, which fades out over this fraction of the icon's width.</summary>
    const float SoftEdge = 0.08f;

    static readonly CustomisationSlotCategory[]
        NonMannequinCategories = [Face, Makeup, Blush, AccessoryBag, AccessoryBag_Shoulder, AccessoryHat, HatHair],
        DefaultFaceCategories = [Nose, Hair, Mouth, Makeup, Eyebrows, Eyes, Eyelashes, Face, Blush],
        FaceCovers = [AccessoryHat, HatHair, AccessoryEyewear];

    [Authored] SceneObject? characterTemplate, mannequinTemplate;
    [Authored] Camera? renderCamera;
    [Authored] StyleCameraPosition[] styleCameraPositions = [];

    /// <summary>The names of the poses without the rig's prefix. The poses must not move.</summary>
    [Authored] string pose = "", holdingBagPose = "";

    readonly MainThreadLock renderLock = new();
    readonly List<Sprite> renderedTextures = [];
    VeyraCharacterSkinHandler? character, mannequinCharacter;

    /// <summary>Cancels the requests made before the icons were released.</summary>
    CancellationTokenSource cancelIconRenderingSource = new();
    int lastCaptureFrame = -1;

    /// <summary>In pixels; a resolution of 0 means this.</summary>
    public static int DefaultIconResolution => DeviceStats.LowMemory ? 128 : 256;

    public string EssentialsLoadingMessage => "Initialise Icon Renderer...";

    public string FinalLoadingMessage => "Pre-Loading Style Icons...";

    static CharacterCustomisationService Styles => Service.Get<CharacterCustomisationService>();

    public Task InitEssentials()
    {
        string? missing = characterTemplate == null ? nameof(characterTemplate) : mannequinTemplate == null ? nameof(mannequinTemplate)
            : renderCamera == null ? nameof(renderCamera) : null;
        return missing is null ? RespawnCharacterModels() : throw new InvalidOperationException($"{missing} not set on {Name}");
    }

    /// <summary>Prepares the faces, which are a new player's first choice.</summary>
    public async Task InitFinal()
    {
        if (!ServerService.User.IsNewUser) return;
        var panel = Service.Get<UIPanelService>().GetPanel(UIPanelIds.StylesFTUEVersion) as IFTUEStyles
            ?? throw new InvalidOperationException("Could not find IFTUEStyles panel for pre-icon generation");
        await character!.LoadPlayerSkin();
        var first = panel.GetApplicableStyles().Values.FirstOrDefault()?.GetValueOrDefault(character.CharacterRigTypeId);
        await character.LoadRequiredTextures(character.GetRequiredTextureIds(first?.Select(style => style.StyleId) ?? []));
    }

    /// <summary>Replaces the figures, once no icon is being rendered.</summary>
    public async Task RespawnCharacterModels(bool standard = true, bool mannequin = true)
    {
        using var turn = await renderLock.Lock("Render Style Icon", logErrorOnLongWait: false);
        if (standard) character = await Spawn(characterTemplate!, "Character", character);
        if (mannequin) mannequinCharacter = await Spawn(mannequinTemplate!, "Character - Mannequin", mannequinCharacter);
    }

    /// <summary>An icon of styles that are worn together, on the rig of the first.</summary>
    /// <param name="category">The slot that the camera looks at.</param>
    /// <param name="forceCharacter">Shows them on the player's character, even if the mannequin could wear them.</param>
    public Task<Sprite?> RenderStyleIcon(IReadOnlyList<string>? styleIds, CustomisationSlotCategory category, int resolution = 0,
        CancellationToken cancellationToken = default, bool forceCharacter = false) =>
        RenderStyles(styleIds, category, resolution, forceCharacter, isMirrored: false, cancellationToken);

    /// <summary>An icon of a style for the wardrobe, in a swatch if one is given.</summary>
    /// <param name="baseCharacterSaveData">The look that provides the face and trousers; null for the player's saved one.</param>
    public Task<Sprite?> RenderStyleIcon(StyleData style, ColourPreset? colourPreset, MaterialPreset? materialPreset,
        CharacterSkinSaveData? baseCharacterSaveData = null, CancellationToken cancellationToken = default)
    {
        var category = Enum.Parse<CustomisationSlotCategory>(style.StyleInfo.customisationCategoryId);
        return Render(category, 0, cancellationToken, async cancel =>
        {
            var look = baseCharacterSaveData is null
                ? VeyraCharacterSkinHandler.LoadPlayerSkinData(character!)
                : new(baseCharacterSaveData);
            var model = await Prepare(look, look.characterRigType, category, forceCharacter: false, cancel);
            var skins = style.StyleInfo.styleSkinValues.ToDictionary(slot => slot.Key, slot => model.AsWorn(slot.Key, slot.Value));
            foreach (var skin in skins.Values)
            {
                skin.tintColour = colourPreset?.colourValue ?? skin.tintColour;
                skin.materialOverride = materialPreset?.materialName ?? skin.materialOverride;
            }
            await model.SetSkinsForCategories(skins, true, cancel);
            return model;
        });
    }

    /// <summary>An icon of a catalogue item, if that is a style.</summary>
    public async Task<Sprite?> RenderStyleIcon(ICatalogItem item)
    {
        if (StyleData.IdOf(item) is not { } id || !Styles.GetStyleInfoFromStyleId(id, out string categoryId, out _)) return null;
        return await RenderStyleIcon([id], Enum.TryParse(categoryId, out CustomisationSlotCategory category) ? category : Body);
    }

    /// <summary>The player wearing all styles of a bundle, facing left.</summary>
    public async Task<Sprite?> RenderCharacterBundleStyleIcon(ICatalogItem bundle)
    {
        if (bundle.ItemClass != "bundle") return null;
        string[] ids = [.. bundle.BundleItems.Select(item => StyleData.IdOf(ServerService.GetCatalogItem(item.Id))).OfType<string>()];
        return await RenderStyles(ids, Body, 0, forceCharacter: true, isMirrored: true, default);
    }

    /// <summary>An icon of an empty slot.</summary>
    public Task<Sprite?> RenderEmptyMannequin(
        CustomisationSlotCategory category, int resolution = 0, CancellationToken cancellationToken = default) =>
        Render(category, resolution, cancellationToken, async cancel =>
        {
            var look = VeyraCharacterSkinHandler.LoadPlayerSkinData(character!);
            var model = await Prepare(look, look.characterRigType, category, forceCharacter: false, cancel);
            await model.ShowEmptyPreviewStyle([category.ToString()]);
            return model;
        });

    /// <summary>Destroys all icons, and cancels pending requests.</summary>
    public void ReleaseAllTextures()
    {
        cancelIconRenderingSource.Cancel();
        cancelIconRenderingSource = new();
        renderedTextures.ForEach(Portrait.Destroy);
        renderedTextures.Clear();
    }

    protected override void OnDestroy() => ReleaseAllTextures();

    async Task<Sprite?> RenderStyles(
        IReadOnlyList<string>? ids, CustomisationSlotCategory category, int resolution, bool forceCharacter, bool isMirrored,
        CancellationToken token)
    {
        if (ids is not [var first, ..] || !ids.All(id => Styles.GetStyleInfoFromStyleId(id, out _, out _))) return null;
        string rigId = first.StartsWith("F-", StringComparison.Ordinal) ? Female : Male;
        bool needsBottom = rigId == Female && category == ClothingTop
            && !ids.Any(id => id.StartsWith(BottomPrefix, StringComparison.Ordinal));
        return await Render(category, resolution, token, async cancel =>
        {
            var model = await Prepare(VeyraCharacterSkinHandler.LoadPlayerSkinData(character!), rigId, category, forceCharacter, cancel);
            await model.ShowPreviewStyle(needsBottom ? [.. ids, PlainBottom] : ids, cancel);
            // These icons end at the neck: long hair would hang into them from nowhere.
            if (category is ClothingTop or ClothingOutfit) await model.RemoveSkin(Hair, regenerateSkin: true, cancel);
            if (isMirrored) model.FlipCharacterHorizontally();
            return model;
        });
    }

    async Task<Sprite?> Render(
        CustomisationSlotCategory category, int resolution, CancellationToken token,
        Func<CancellationToken, Task<VeyraCharacterSkinHandler>> dress)
    {
        using var request = CancellationTokenSource.CreateLinkedTokenSource(token, cancelIconRenderingSource.Token);
        using var turn = await renderLock.Lock("Render Style Icon", logErrorOnLongWait: false);
        try
        {
            // One per frame: a whole grid of them at once would cause a stutter.
            await Wait.Until(() => Clock.Frame != lastCaptureFrame, request.Token);
            var model = await dress(request.Token);
            request.Token.ThrowIfCancellationRequested();
            lastCaptureFrame = Clock.Frame;
            int pixels = resolution > 0 ? resolution : DefaultIconResolution;
            renderedTextures.Add(RenderCharacter(model, renderCamera!, category.ToString(), pixels));
            return renderedTextures[^1];
        }
        catch (OperationCanceledException) { return null; }
    }

    /// <summary>The figure that shows a slot's styles, dressed but not wearing them yet.</summary>
    /// <param name="look">Becomes the figure's own.</param>
    async Task<VeyraCharacterSkinHandler> Prepare(
        CharacterSkinSaveData look, string rigId, CustomisationSlotCategory category, bool forceCharacter, CancellationToken cancel)
    {
        bool showsFace = DefaultFaceCategories.Contains(category);
        if (!forceCharacter && !showsFace && !NonMannequinCategories.Contains(category) && rigId == Female)
        {
            await mannequinCharacter!.LoadCharacterSkin(MannequinId, cancel);
            // Trousers would hide the boots.
            if (category != ClothingShoes && look.skinDetailsDict.GetValueOrDefault(nameof(ClothingBottom)) is { } bottom)
                mannequinCharacter.CharacterSkinsSaveData.SetSkinDataForPart(nameof(ClothingBottom), bottom);
            return mannequinCharacter;
        }
        character!.UnflipCharacterHorizontally();
        character.CharacterSkinsSaveData = look;
        await character.SetCharacterRigType(rigId, cancel);
        // Under a headscarf all hair looks alike.
        if (showsFace)
            foreach (var cover in FaceCovers) look.SetSkinNameForPart(cover.ToString(), None);
        if (category != AccessoryBag && category != Body) look.SetSkinNameForPart(nameof(AccessoryBag), None);
        return character;
    }

    /// <summary>Points a camera at a slot of a dressed figure, and takes the picture.</summary>
    internal Sprite RenderCharacter(CharacterSkinHandler model, Camera camera, string categoryId, int pixels)
    {
        var placement = Array.Find(styleCameraPositions, entry => entry.StyleCategoryId == categoryId)
            ?? Array.Find(styleCameraPositions, entry => entry.StyleCategoryId == nameof(Body));
        if (placement?.cameraInfoPerRigs[model.CharacterRigTypeId] is { } view)
            (camera.Transform.LocalPosition, camera.OrthographicSize) = (new(view.cameraPosition, 0), view.cameraZoom);
        string stance = model.AnimationPath(model.IsWearingSkin(AccessoryBag) ? holdingBagPose : pose);
        return Portrait.Take(model, stance, camera, pixels, $"Style Icon - {categoryId}", SoftEdge);
    }

    async Task<VeyraCharacterSkinHandler> Spawn(SceneObject template, string name, VeyraCharacterSkinHandler? old)
    {
        var spawned = template.Instantiate(Object, inactive: true);
        (spawned.Name, spawned.Layer) = (name, GameLayers.Headshot);
        var model = spawned.GetComponent<VeyraCharacterSkinHandler>()!;
        await model.Initialise();
        Destroy(old?.Object);
        return model;
    }
}
