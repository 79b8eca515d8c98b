using System.Numerics;
using Larkspur.GameFramework;
using Veyra.Core;

namespace Veyra.CharacterCreator;

/// <summary>Lends characters. Whoever takes one loads a skin, shows it, and gives it back once.</summary>
public sealed class CharacterPoolService : Component, IServiceStandard
{
    public const string CharacterObjName = "Skeleton Character Model";

    /// <summary>Where a character lies among the things of the interface unless its user says otherwise.</summary>
    const int UsualSortingOrder = 3;

    [Authored] SceneObject? characterTemplate;

    readonly Stack<VeyraCharacterSkinHandler> pooledCharacters = new();
    bool appQuitting;

    /// <summary>The template's own: a unit of its parent for each unit of the pictures.</summary>
    [NotAuthored] public Vector3 DefaultCharacterScale { get; set; }

    public void InitEssentials() => DefaultCharacterScale =
        characterTemplate?.Transform.LocalScale ?? throw new InvalidOperationException($"{nameof(characterTemplate)} not set on {Name}");

    public void InitFinal() { }

    /// <summary>A hidden character whose soles stand at its parent's place.</summary>
    public async Task<VeyraCharacterSkinHandler> GetCharacter(Vector3 _scale, Layer _layer, Transform _newParent)
    {
        if (!pooledCharacters.TryPop(out var character))
        {
            character = characterTemplate!.Instantiate(Object, inactive: true).GetComponent<VeyraCharacterSkinHandler>()!;
            character.Name = CharacterObjName;
            await character.Initialise();
        }
        character.SetDefaultScale(_scale);
        foreach (var visual in character.GetComponentsInChildren<Visual>(includeInactive: true)) visual.Object.Layer = _layer;
        character.Transform.SetParent(_newParent, false);
        character.Transform.LocalPosition = default;
        return character;
    }

    public void ReleaseCharacter(VeyraCharacterSkinHandler? _character)
    {
        if (appQuitting || _character == null) return;
        if (IsDestroyed)
        {
            Destroy(_character.Object);
            return;
        }
        _character.Name = CharacterObjName;
        _character.HideCharacter();
        _character.UnloadAllTextures();
        _character.PlayDefaultFaceAnimation();
        _character.PlayDefaultBodyAnimation();
        _character.ClearAllAnimations();
        _character.SetBrightness(1);
        _character.Opacity = 1;
        _character.UnflipCharacterHorizontally();
        _character.Transform.SetParent(Transform, false);
        (_character.SortingLayerName, _character.SortingLayerOrder) = (SortingLayers.UI, UsualSortingOrder);
        _character.GetComponent<SortingGroup>()!.Enabled = true;
        pooledCharacters.Push(_character);
    }

    /// <summary>Destroys those that nobody has borrowed.</summary>
    public void ClearPool()
    {
        while (pooledCharacters.TryPop(out var character)) Destroy(character.Object);
    }

    protected override void OnApplicationQuit() => appQuitting = true;

    protected override void OnDestroy() => ClearPool();
}
