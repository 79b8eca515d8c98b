using System.Numerics;
using Larkspur.GameFramework;
using Veyra.Core;

namespace Veyra.CharacterCreator;

/// <summary>A pool of characters. Whoever borrows one loads a skin, shows it, and returns it once.</summary>
public sealed class CharacterPoolService : Component, IServiceStandard
{
    public const string CharacterObjName = "Skeleton Character Model";

    /// <summary>A character's sorting order among interface elements, unless its user sets another.</summary>
    const int UsualSortingOrder = 3;

    [Authored] SceneObject? characterTemplate;

    readonly Stack<VeyraCharacterSkinHandler> pooledCharacters = new();
    bool appQuitting;

    /// <summary>The template's own: one unit of its parent per unit of the pictures.</summary>
    [NotAuthored] public Vector3 DefaultCharacterScale { get; set; }

    public void InitEssentials() => DefaultCharacterScale =
        characterTemplate?.Transform.LocalScale ?? throw new InvalidOperationException($"{nameof(characterTemplate)} not set on {Name}");

    public void InitFinal() { }

    /// <summary>A hidden character whose soles are at its parent's position.</summary>
    public async Task<VeyraCharacterSkinHandler> GetCharacter(Vector3 scale, Layer layer, Transform newParent)
    {
        if (!pooledCharacters.TryPop(out var character))
        {
            character = characterTemplate!.Instantiate(Object, inactive: true).GetComponent<VeyraCharacterSkinHandler>()!;
            character.Name = CharacterObjName;
            await character.Initialise();
        }
        character.SetDefaultScale(scale);
        foreach (var visual in character.GetComponentsInChildren<Visual>(includeInactive: true)) visual.Object.Layer = layer;
        character.Transform.SetParent(newParent, false);
        character.Transform.LocalPosition = default;
        return character;
    }

    public void ReleaseCharacter(VeyraCharacterSkinHandler? character)
    {
        if (appQuitting || character == null) return;
        if (IsDestroyed)
        {
            Destroy(character.Object);
            return;
        }
        character.Name = CharacterObjName;
        character.HideCharacter();
        character.UnloadAllTextures();
        character.PlayDefaultFaceAnimation();
        character.PlayDefaultBodyAnimation();
        character.ClearAllAnimations();
        character.SetBrightness(1);
        character.Opacity = 1;
        character.UnflipCharacterHorizontally();
        character.Transform.SetParent(Transform, false);
        (character.SortingLayerName, character.SortingLayerOrder) = (SortingLayers.UI, UsualSortingOrder);
        character.GetComponent<SortingGroup>()!.Enabled = true;
        pooledCharacters.Push(character);
    }

    /// <summary>Destroys the characters that nobody has borrowed.</summary>
    public void ClearPool()
    {
        while (pooledCharacters.TryPop(out var character)) Destroy(character.Object);
    }

    protected override void OnApplicationQuit() => appQuitting = true;

    protected override void OnDestroy() => ClearPool();
}
