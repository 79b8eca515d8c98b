using Larkspur.Utilities;
using Veyra.Core;
using static Veyra.CharacterCreator.CharacterCreatorGameSpecificConsts.StylesInfo;
using static Veyra.CharacterCreator.CharacterCustomisationConsts;
using static Veyra.CharacterCreator.CustomisationSlotCategory;
using static Veyra.CharacterCreator.JsonSaveDataClasses;

namespace Veyra.CharacterCreator;

/// <summary>Renders and caches the authoring tool's icons, one per frame, from skins that needn't belong to a style yet.</summary>
public sealed class CharacterCreatorStyleIconGenerator : BaseBehaviour
{
    public const int DefaultIconResolution = 256;

    /// <summary>The mannequin has no face for these, so the tool's first look wears them.</summary>
    static readonly string[] faceSlots = [.. CategoryIdsOf(StyleCollectionType.Appearance), nameof(Blemishes)];

    [Authored] CharacterSkinHandler mannequinCharacter = null!;
    [Authored] Camera renderCamera = null!;

    /// <summary>The template of the game's own icon service, whose framing and poses are used here too.</summary>
    [Authored] SceneObject framingTemplate = null!;

    readonly Dictionary<string, Sprite> renderedTextures = [];
    readonly MainThreadLock renderLock = new();
    int lastCaptureFrame = -1;

    /// <summary>Null if there is nothing to show, or if it is cancelled before it is rendered.</summary>
    /// <param name="skins">By slot category id. The camera looks at the first.</param>
    /// <param name="resolution">In pixels; 0 for the default.</param>
    public async Task<Sprite?> RenderStyleIcon(Dictionary<string, SkinData>? skins, int resolution, CancellationToken cancellationToken)
    {
        if (skins is not { Count: > 0 }) return null;
        string rigId = CharacterCreatorMenu.CharacterModel.CharacterRigTypeId;
        string key = rigId + string.Concat(skins.Select(slot => $"+{slot.Key}_{slot.Value.skinName}{(Color)slot.Value.tintColour}"));
        if (renderedTextures.TryGetValue(key, out var known)) return known;
        using var turn = await renderLock.Lock("Render Creator Icon", logErrorOnLongWait: false);
        if (renderedTextures.TryGetValue(key, out known) || cancellationToken.IsCancellationRequested) return known;
        await Wait.Until(() => Clock.Frame != lastCaptureFrame, Lifetime);
        await Dress(rigId, skins);
        if (cancellationToken.IsCancellationRequested || IsDestroyed) return null;
        lastCaptureFrame = Clock.Frame;
        var framing = framingTemplate.GetComponent<StyleIconRenderService>()!;
        int pixels = resolution > 0 ? resolution : DefaultIconResolution;
        return renderedTextures[key] = framing.RenderCharacter(mannequinCharacter, renderCamera, skins.Keys.First(), pixels);
    }

    public void ReleaseAllTextures()
    {
        foreach (var icon in renderedTextures.Values) Portrait.Destroy(icon);
        renderedTextures.Clear();
    }

    protected override void OnDestroy() => ReleaseAllTextures();

    async Task Dress(string rigId, Dictionary<string, SkinData> skins)
    {
        await mannequinCharacter.Initialise();
        var look = faceSlots.Contains(skins.Keys.First())
            ? CharacterCreatorMenu.CharacterModel.GetDefaultSkins(rigId)
            : new() { [nameof(UI)] = new() { skinName = mannequinCharacter.SkinNamesOf(rigId, nameof(UI)).FirstOrDefault(None) } };
        foreach (var (slot, skin) in skins) look[slot] = skin;
        mannequinCharacter.CharacterSkinsSaveData = new(StyleIconRenderService.MannequinId, rigId, look, false);
        await mannequinCharacter.GenerateSkin(new() { forceDefaultSkinGeneration = false });
    }
}
