using System.Numerics;

namespace Veyra.Match3;

// ViewLibrary pairs each kind of piece with its view. Derive a new view from the class in Families that suits it: a picture
// (Sprite), an authored template (Template) or a tile map.

/// <summary>
/// Draws one kind of board piece: an authored asset shared by all pieces of that kind. The state of a single piece is in its view
/// data, which is passed to every call.
/// </summary>
public abstract class BaseViewArchetype : SettingsAsset
{
    Transform? boardContainer;

    /// <summary>The parent of all views on the board; board positions are local to it. Null once it is destroyed.</summary>
    protected Transform? BoardContainer => boardContainer is { Object.IsDestroyed: false } ? boardContainer : null;

    protected BoardUI? BoardUI { get; private set; }

    protected BoardController? BoardController { get; private set; }

    protected BoardState? BoardState => BoardController?.BoardState;

    /// <exception cref="InvalidOperationException">No board uses this archetype.</exception>
    protected AnimationSettings AnimationSettings =>
        (BoardUI ?? throw new InvalidOperationException("Board view not set on view archetype")).ViewLibrary.AnimationSettings;

    /// <summary>Sets the board whose pieces it draws from now on.</summary>
    public void InitSettings(Transform boardContainer, BoardUI boardUI, BoardController boardController)
    {
        this.boardContainer = boardContainer;
        BoardUI = boardUI;
        BoardController = boardController;
    }

    /// <exception cref="InvalidOperationException">No board uses this archetype.</exception>
    protected BoardUI RequireBoardUI() => BoardUI ?? throw new InvalidOperationException("Board view is null");

    /// <summary>Effects and icons have no depth.</summary>
    protected static Vector2 Flat(Vector3 position) => new(position.X, position.Y);
}

/// <summary>A view's data for one piece.</summary>
public abstract class BaseViewData
{
    public ViewState ViewState;

    /// <summary>Highlights the piece while the player holds it, if its view can.</summary>
    public virtual void ShowSelected(bool selectionOn) { }
}

/// <summary>Whether the board has to wait for a view.</summary>
public enum ViewState
{
    /// <summary>The view can be removed as soon as its piece has left the board.</summary>
    AtRest = 0,

    /// <summary>The view stays until its animation has ended, but the board continues.</summary>
    AnimatingPassive = 1,

    /// <summary>The board's next tick waits as well.</summary>
    AnimatingActive = 2,
}
