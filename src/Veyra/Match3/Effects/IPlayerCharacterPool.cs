using Larkspur.GameFramework;

namespace Veyra.Match3;

/// <summary>Lends the player's character to a level. Without this service nobody appears.</summary>
public interface IPlayerCharacterPool : IService
{
    /// <summary>Whether the story lets the character appear at the end of a level.</summary>
    bool ShowPlayerDuringMatch3EORSequence { get; }

    /// <summary>Dresses the character as the player has chosen, but without a bag. It stays hidden below its new parent.</summary>
    Task<IPlayerCharacter> GetCharacter(Transform _parent);

    void ReleaseCharacter(IPlayerCharacter _character);
}
