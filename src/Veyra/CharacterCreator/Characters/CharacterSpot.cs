using System.Numerics;
using Larkspur.GameFramework;

namespace Veyra.CharacterCreator;

/// <summary>A place on a screen for somebody from the pool, whose soles stand at the object's pivot.</summary>
public class CharacterSpot : Component
{
    /// <summary>Counts the requests, so that one which was overtaken gives up.</summary>
    int latest;

    /// <summary>Null while nobody is there, or still being dressed.</summary>
    [NotAuthored] public VeyraCharacterSkinHandler? Character { get; private set; }

    /// <summary>Shows somebody in place of whoever is there. Null when the spot was cleared or given to another meanwhile.</summary>
    /// <param name="creatorCharacterId">Null for the player.</param>
    /// <param name="mood">What follows the rig's prefix in the name of the animation.</param>
    public async Task<VeyraCharacterSkinHandler?> Show(string? creatorCharacterId, string mood)
    {
        Clear();
        int request = latest;
        var pool = Service.Get<CharacterPoolService>();
        var character = await pool.GetCharacter(Vector3.One, Object.Layer, Transform);
        try
        {
            await character.LoadCharacterSkin(creatorCharacterId);
            if (request != latest || IsDestroyed) return null;
            character.PlayBodyMoodAnimation(character.AnimationPath(mood));
            character.ShowCharacter();
            return Character = character;
        }
        finally { if (Character != character) pool.ReleaseCharacter(character); }
    }

    public void Clear()
    {
        latest++;
        if (Character is { } character) Service.TryGet<CharacterPoolService>()?.ReleaseCharacter(character);
        Character = null;
    }
}
