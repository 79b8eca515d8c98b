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
    public void InitSettings(Transform boardContainer, BoardUI boardUI, BoardController boardController)
    {
        this.boardContainer = boardContainer;
        BoardUI = boardUI;
        BoardController = boardController;
    }

    /// <exception cref="InvalidOperationException">No board uses this archetype.</exception>
    protected BoardUI RequireBoardUI() => BoardUI ?? throw new InvalidOperationException("Board view is null");

    /// <summary>Effects and icons know no depth.</summary>
    protected static Vector2 Flat(Vector3 position) => new(position.X, position.Y);
}

/// <summary>What a view keeps for one piece.</summary>
public abstract class BaseViewData
{
    public ViewState ViewState;

    /// <summary>Lights the piece up while the player holds it, if its view can.</summary>
    public virtual void ShowSelected(bool selectionOn) { }
}

/// <summary>Whether the board has to wait for a view.</summary>
public enum ViewState
{
    /// <summary>The view may go as soon as its piece has left the board.</summary>
    AtRest = 0,

    /// <summary>The view stays until its animation has ended. The board goes on meanwhile.</summary>
    AnimatingPassive = 1,

    /// <summary>The next tick waits as well.</summary>
    AnimatingActive = 2,
}
