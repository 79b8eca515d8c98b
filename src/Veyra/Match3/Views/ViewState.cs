namespace Veyra.Match3;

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
