namespace Veyra.Match3;

/// <summary>Draws the walls of a board.</summary>
public abstract class WallView : SettingsAsset
{
    /// <summary>Once for each board, when the views of its pieces stand.</summary>
    public abstract void OnBoardCreated(BoardController _boardController, BoardUI _boardUI);
}
