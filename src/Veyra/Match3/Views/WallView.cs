using System.Numerics;

namespace Veyra.Match3;

/// <summary>Draws the walls of a board.</summary>
public abstract class WallView : SettingsAsset
{
    /// <summary>Called once per board, after the views of its pieces have been created.</summary>
    public abstract void OnBoardCreated(BoardController boardController, BoardUI boardUI);
}

/// <summary>Shows each wall as one picture on the edge between two cells.</summary>
public sealed class Sprite_WallView : WallView
{
    [Authored] Sprite? wallSprite;
    [Authored] SortingLayer sortingLayer = SortingLayer.Default;
    [Authored] int sortingOrder;

    public override void OnBoardCreated(BoardController boardController, BoardUI boardUI)
    {
        if (wallSprite == null) throw new InvalidOperationException($"No wall sprite set for {Name}");
        var board = boardController.BoardState;
        for (int x = 0; x < board.HorizontalWalls.Width; x++)
            for (int y = 0; y < board.HorizontalWalls.Height; y++)
            {
                if (board.HorizontalWalls[x, y]) CreateWallSprite(boardUI, new(x, y), true);
                if (board.VerticalWalls[x, y]) CreateWallSprite(boardUI, new(x, y), false);
            }
    }

    /// <param name="horizontal">Below the cell; otherwise to its right.</param>
    void CreateWallSprite(BoardUI boardUI, Int2 position, bool horizontal)
    {
        var wall = new SceneObject("Wall", boardUI.BoardContainer.Object);
        wall.Transform.LocalPosition = boardUI.BoardToLocalPosition(position)
            + (horizontal ? new Vector3(0, -0.5f, 0) : new Vector3(0.5f, 0, 0));
        if (!horizontal) wall.Transform.LocalRotation = 90;
        var renderer = wall.AddComponent<SpriteRenderer>();
        (renderer.Sprite, renderer.SortingLayer, renderer.SortingOrder) = (wallSprite, sortingLayer, sortingOrder);
    }
}
