using System.Numerics;
using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Utilities;
using Veyra.Core;
using Veyra.Events;
using Veyra.Progression;
using Veyra.Server;

namespace Veyra.CharacterCreator;

/// <summary>Keeps small portraits of the player's saved look. After <see cref="IHeadShotsChanged"/> the old ones show nothing.</summary>
[DependsOn(typeof(ServerService), typeof(CharacterCustomisationService), typeof(ProgressionSystemService))]
public sealed class HeadShotRenderService : Component, IServiceAsync
{
    public enum HeadshotType { Idle, Happy, Shocked }

    /// <summary>One rig's poses, which must not move, and the camera's offset for each.</summary>
    public sealed class RigData
    {
        public string idleAnimation = "", happyAnimation = "", shockedAnimation = "";
        public Vector2 idleCameraOffset, happyCameraOffset, shockedCameraOffset;

        public (string Animation, Vector2 CameraOffset) For(HeadshotType type) => type switch
        {
            HeadshotType.Idle => (idleAnimation, idleCameraOffset),
            HeadshotType.Happy => (happyAnimation, happyCameraOffset),
            HeadshotType.Shocked => (shockedAnimation, shockedCameraOffset),
            _ => throw new InvalidOperationException($"Invalid headshot type: {type}"),
        };
    }

    [Authored] VeyraCharacterSkinHandler? character;
    [Authored] Camera? headshotCamera;
    [Authored] SerialisableDictionary<string, RigData> rigDataInfos = [];

    readonly MainThreadLock updateHeadshopLock = new();
    readonly Dictionary<HeadshotType, Sprite> headshotSprites = [];
    readonly Dictionary<string, Sprite> actorHeadshots = [];
    Vector3 defaultCameraPosition;

    /// <summary>In pixels.</summary>
    public static int HeadshotResolution => DeviceStats.LowMemory ? 128 : 256;

    public IReadOnlyDictionary<HeadshotType, Sprite> HeadshotSprites => headshotSprites;

    public string EssentialsLoadingMessage => "Rendering Character Head-shot";

    public string FinalLoadingMessage => "";

    public async Task InitEssentials()
    {
        if (headshotCamera == null) throw new InvalidOperationException($"headshotCamera not set on {Name}");
        if (character == null) throw new InvalidOperationException($"character not set on {Name}");
        defaultCameraPosition = headshotCamera.Transform.LocalPosition;
        EventManager.Listen<CustomisationSavedEvent>(() => UpdateHeadshots().Forget(), this);
        await UpdateHeadshots();
        EventManager.Listen<SocialUserLoggedInEvent>(() => UpdateHeadshots().Forget(), this);
    }

    public Task InitFinal() => Task.CompletedTask;

    public async Task UpdateHeadshots()
    {
        using var turn = await updateHeadshopLock.Lock("Render Headshot");
        await character!.Initialise();
        await character.LoadPlayerSkin();
        if (IsDestroyed) return;
        foreach (var type in Enum.GetValues<HeadshotType>())
        {
            var (pose, offset) = rigDataInfos[character.CharacterRigTypeId].For(type);
            headshotCamera!.Transform.LocalPosition = defaultCameraPosition + new Vector3(offset, 0);
            var picture = Portrait.Take(character, pose, headshotCamera, HeadshotResolution, $"Character Headshot - {type}");
            Portrait.Destroy(headshotSprites.GetValueOrDefault(type));
            headshotSprites[type] = picture;
            EventManager.Fire(this, new IHeadShotsChanged());
        }
    }

    /// <summary>A portrait of an actor, smiling. It is taken only once, and belongs to this service.</summary>
    public async Task<Sprite> GetActorHeadshot(string characterId)
    {
        using var turn = await updateHeadshopLock.Lock("Render Actor Headshot");
        if (actorHeadshots.TryGetValue(characterId, out var known)) return known;
        await character!.LoadCharacterSkin(characterId);
        var (pose, offset) = rigDataInfos[character.CharacterRigTypeId].For(HeadshotType.Idle);
        headshotCamera!.Transform.LocalPosition = defaultCameraPosition + new Vector3(offset, 0);
        return actorHeadshots[characterId] =
            Portrait.Take(character, pose, headshotCamera, HeadshotResolution, $"Headshot - {characterId}");
    }

    protected override void OnDestroy()
    {
        foreach (var sprite in headshotSprites.Values.Concat(actorHeadshots.Values)) Portrait.Destroy(sprite);
    }
}

/// <summary>Square pictures of characters.</summary>
static class Portrait
{
    /// <summary>
    /// Shows the character only during this call, so that no other camera or picture ever catches it.
    /// </summary>
    /// <param name="pose">The only animation played, so the character doesn't blink; empty leaves it at rest.</param>
    /// <param name="softEdge">The fraction of the picture's width that fades at each edge.</param>
    public static Sprite Take(CharacterSkinHandler character, string pose, Camera camera, int pixels, string name, float softEdge = 0)
    {
        try
        {
            character.ShowCharacter();
            character.SetAnimations(string.IsNullOrWhiteSpace(pose) ? [] : [pose]);
            var picture = camera.RenderToPicture(pixels, pixels);
            picture.Name = name;
            if (softEdge == 0) return new(picture);
            var softened = picture.WithSoftEdge(softEdge);
            EngineObject.Destroy(picture);
            return new(softened);
        }
        finally
        {
            character.HideCharacter();
            character.UnloadAllTextures();
        }
    }

    public static void Destroy(Sprite? portrait)
    {
        EngineObject.Destroy(portrait?.Picture);
        EngineObject.Destroy(portrait);
    }
}
