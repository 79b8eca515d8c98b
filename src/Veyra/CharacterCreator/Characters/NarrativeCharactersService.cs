using System.Numerics;
using Larkspur.GameFramework;
using Larkspur.RemoteAssets;
using Larkspur.Utilities;
using Veyra.Core;

namespace Veyra.CharacterCreator;

/// <summary>Keeps a scene's characters dressed and ready, from its beginning to its end.</summary>
[DependsOn(typeof(RemoteAssetService), typeof(CharacterPoolService))]
public sealed class NarrativeCharactersService : Component, IService, IPreDownloadRemoteAssets
{
    /// <summary>The player's id in every scene.</summary>
    public const string PlayerCharacterId = "_Player";

    [Authored] string[] preDownloadCharacterAssets = [];
    [Authored] NarrativeSpriteCharacter[] spriteCharacters = [];

    readonly Dictionary<string, VeyraCharacterSkinHandler> activeCharacters = [];

    /// <summary>The player in the current scene; null between scenes.</summary>
    public VeyraCharacterSkinHandler? PlayerCharacterModel => activeCharacters.GetValueOrDefault(PlayerCharacterId);

    public IReadOnlyCollection<VeyraCharacterSkinHandler> AllLoadedCharacters => activeCharacters.Values;

    static CharacterPoolService Pool => Service.Get<CharacterPoolService>();

    /// <summary>Loads the player and these actors, replacing those of the last scene.</summary>
    /// <param name="additionalStyleIds">Styles that the scene may put on the player.</param>
    public async Task LoadAllCharacters(IEnumerable<string> characterIds, IEnumerable<string> additionalStyleIds)
    {
        UnloadAllCharacters();
        await Task.WhenAll(characterIds.Prepend(PlayerCharacterId).Select(LoadCharacter));
        if (PlayerCharacterModel is { } player) await player.LoadRequiredTextures(player.GetRequiredTextureIds(additionalStyleIds));
    }

    public void UnloadAllCharacters()
    {
        foreach (var character in activeCharacters.Values.Where(character => character != null))
        {
            character.GetComponentInParent<NarrativeCharacterContainer>(includeInactive: true)?.ClearCurrentCharacter();
            Pool.ReleaseCharacter(character);
        }
        activeCharacters.Clear();
    }

    public VeyraCharacterSkinHandler GetCharacter(string id) =>
        activeCharacters.GetValueOrDefault(id) ?? throw new InvalidOperationException(
            $"{id} has not been loaded by the NarrativeCharactersService. You must pass this character id in LoadAllCharacters call");

    public Task<NarrativeSpriteCharacter> GetSpriteCharacter(string id) =>
        Task.FromResult(Array.Find(spriteCharacters, character => character.CharacterID == id) ?? throw new InvalidOperationException(
            $"Cannot find sprite character {id}\nThe character asset may need to be added to the Narrative Character Service!"));

    public Task<IReadOnlyList<ContentLocation>> GetPreDownloadAssetAddresses() =>
        ContentCatalogue.FindLocationsAsync(preDownloadCharacterAssets);

    async Task LoadCharacter(string id)
    {
        var character = await Pool.GetCharacter(Pool.DefaultCharacterScale, GameLayers.Default, Transform);
        if (!activeCharacters.TryAdd(id, character))
        {
            Pool.ReleaseCharacter(character);
            throw new InvalidOperationException($"Attempt to load multiple characters with the same id: {id}");
        }
        await character.LoadCharacterSkin(id == PlayerCharacterId ? null : id);
    }
}

/// <summary>A place on the stage, for one of the scene's characters at a time.</summary>
public sealed class NarrativeCharacterContainer : BaseBehaviour
{
    /// <summary>Where the character's soles are.</summary>
    [Authored] Vector3 characterLocalPosition;
    [Authored] Vector3 characterLocalScale = Vector3.One;

    VeyraCharacterSkinHandler? currentCharacter;

    public VeyraCharacterSkinHandler CurrentCharacter =>
        HasCharacter ? currentCharacter! : throw new InvalidOperationException("No character has been shown in this container");

    /// <summary>Also false once another container has taken over the character.</summary>
    public bool HasCharacter => currentCharacter != null && currentCharacter.Transform.Parent == Transform;

    public bool HasVisibleCharacter => HasCharacter && currentCharacter!.IsVisible;

    public void ShowPlayerCharacter() => ShowCharacter(NarrativeCharactersService.PlayerCharacterId);

    public void ShowCharacter(string characterId)
    {
        var character = Service.Get<NarrativeCharactersService>().GetCharacter(characterId);
        if (currentCharacter != character) HideCharacter();
        currentCharacter = character;
        character.Transform.SetParent(Transform, false);
        character.Transform.LocalPosition = characterLocalPosition;
        character.SetDefaultScale(characterLocalScale);
        character.ShowCharacter();
    }

    public void HideCharacter()
    {
        if (HasCharacter) currentCharacter!.HideCharacter();
        ClearCurrentCharacter();
    }

    /// <summary>Releases the character without hiding it.</summary>
    public void ClearCurrentCharacter() => currentCharacter = null;
}

/// <summary>A character that is a flat picture instead of an animated figure.</summary>
public sealed class NarrativeSpriteCharacter : SettingsAsset
{
    /// <summary>A picture for one mood.</summary>
    public sealed class SpriteCharacterAnimation
    {
        public string AnimationName = "";
        public Sprite? AnimationSprite;

        /// <summary>Relative to the plain picture, in its units.</summary>
        public Vector2 SpriteOffset;
        public Vector2 SpriteScale = Vector2.One;

        /// <summary>Whether it replaces the plain picture, instead of covering it.</summary>
        public bool ReplaceBase;
    }

    public string CharacterID = "";
    public Sprite? CharacterSprite;

    /// <summary>Shown instead of the picture.</summary>
    public SceneObject? CharacterTemplate;

    /// <summary>The picture's width, or the template's scale factor.</summary>
    public float Scale = 5;
    public Vector2 Position = new(0, 20);
    public List<SpriteCharacterAnimation> Animations = [];
}
