namespace Veyra.Match3;

/// <summary>What a view keeps for one piece.</summary>
public abstract class BaseViewData
{
    public ViewState ViewState;

    /// <summary>Lights the piece up while the player holds it, if its view can.</summary>
    public virtual void ShowSelected(bool _selectionOn) { }
}
