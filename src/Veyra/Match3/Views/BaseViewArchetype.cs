using System.Numerics;

namespace Veyra.Match3;

// ViewLibrary pairs each kind of piece with its view. A new one derives from whatever in Families suits its looks: a picture
// (Sprite), an authored template (Template) or a tile map.

/// <summary>
/// Draws one kind of board piece: an authored asset that all pieces of the kind share. What belongs to a single piece is kept in
/// its view data, which every call brings along.
/// </summary>
public abstract class BaseViewArchetype : SettingsAsset
{
    Transform? boardContainer;

    /// <summary>All views of the board lie below it; board positions are local to it. Null once it is destroyed.</summary>
    protected Transform? BoardContainer => boardContainer is { Object.IsDestroyed: false } ? boardContainer : null;

    protected BoardUI? BoardUI { get; private set; }

    protected BoardController? BoardController { get; private set; }

    protected BoardState? BoardState => BoardController?.BoardState;

    /// <exception cref="InvalidOperationException">No board uses this archetype.</exception>
    protected AnimationSettings AnimationSettings =>
        (BoardUI ?? throw new InvalidOperationException("Board view not set on view archetype")).ViewLibrary.AnimationSettings;

    /// <summary>Hands over the board whose pieces it draws from now on.</summary>
    public void InitSettings(Transform _boardContainer, BoardUI _boardUI, BoardController _boardController)
    {
        boardContainer = _boardContainer;
        BoardUI = _boardUI;
        BoardController = _boardController;
    }

    /// <exception cref="InvalidOperationException">No board uses this archetype.</exception>
    protected BoardUI RequireBoardUI() => BoardUI ?? throw new InvalidOperationException("Board view is null");

    /// <summary>Effects and icons know no depth.</summary>
    protected static Vector2 Flat(Vector3 _position) => new(_position.X, _position.Y);
}
