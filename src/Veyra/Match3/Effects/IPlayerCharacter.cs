namespace Veyra.Match3;

/// <summary>The player's character beside the board.</summary>
public interface IPlayerCharacter
{
    SceneObject Object { get; }

    /// <summary>Which body it has: animations are chosen by it.</summary>
    string CharacterRigTypeId { get; }

    void ShowCharacter(bool _mirrored);

    /// <param name="_holdsLastFrame">Stands still at the end, instead of going back to its usual animations.</param>
    void PlayOneShotAnimation(string _animation, bool _holdsLastFrame, Action? _onEnd = null);

    /// <summary>Plays on until something else is played.</summary>
    void PlayBodyAnimation(string _animation);
}
