using System.Numerics;
using Larkspur.GameFramework;

namespace Veyra.CharacterCreator;

/// <summary>A place on a screen for a character from the pool, whose soles are at the object's pivot.</summary>
public class CharacterSpot : Component
{
    /// <summary>Counts the requests, so that one that was superseded gives up.</summary>
    int latest;

    /// <summary>Null while nobody is there, or the character is still being dressed.</summary>
    [NotAuthored] public VeyraCharacterSkinHandler? Character { get; private set; }

    /// <summary>Shows a character in place of the current one. Null if the spot was cleared or given to another meanwhile.</summary>
    /// <param name="creatorCharacterId">Null for the player.</param>
    /// <param name="mood">The name of the animation without the rig's prefix.</param>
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
