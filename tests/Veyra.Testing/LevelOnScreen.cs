using System.Numerics;
using Larkspur.GameFramework;
using Veyra.Core;
using Veyra.Match3;

namespace Veyra.Tests.Match3;

/// <summary>Starts the whole game with the test's own board on screen, and plays it with the pointer.</summary>
public abstract class LevelOnScreen : PlayedGameTest
{
    protected static Match3Service Level => Service.Get<Match3Service>();

    protected static BoardUI Board => Level.BoardUI!;

    protected static BoardController Rules => Level.BoardController!;

    protected static SpriteRenderer PictureOf(Int2 square) =>
        ((SpriteRenderer_TileViewData)Board.GetTileViewData(Rules.BoardState.Tiles[square]!, false)!).SpriteRenderer!;

    /// <summary>Shows a board of gems, with a letter for each colour as in level files. No new gems fall in.</summary>
    protected void Show(params string[] rows) =>
        Show(new DrawnLevel { board = [.. rows], refills = false, TurnCount = 10, goals = new() { ["y"] = "50" } });

    protected void Show(DrawnLevel level)
    {
        if (!GameFrameworkBootstrapper.FrameworkInitialised) StartGame();
        Panels.HideAll();
        Service.Get<Match3LevelService>().LoadLevel(Draw(level), false, seed: 7);
        Level.CreateLevelBoard(false);
        Panels.Show(UIPanelIds.Match3);
        Level.PlayLevel(false);
        StepUntilRest();
    }

    /// <summary>Fills in what all levels need.</summary>
    protected static Match3Level Draw(DrawnLevel level)
    {
        level.letters = GameContent.Load<LevelLetters>("settings/match3/letters");
        level.colours = new() { [TileColour.Red] = 1, [TileColour.Green] = 1, [TileColour.Blue] = 1, [TileColour.Yellow] = 1 };
        return (Match3Level)level.Copy();
    }

    /// <summary>A move starts with the swap of its tiles, during which the rules are still at rest.</summary>
    protected static void StepUntilRest()
    {
        Frames(20);
        StepUntil(() => Rules.BoardState.AtRest, seconds: 1 / 60f);
        Frames(5);
    }

    protected static void PointAt(int x, int y) => InputFeed.MovePointer(PointOf(x, y));

    static Vector2 PointOf(int x, int y) => Camera.Main!.WorldToScreen(Board.BoardToWorldPosition(new(x, y)));

    protected static void Tap(int x, int y)
    {
        PointAt(x, y);
        InputFeed.PressPointer();
        Frames(2);
        InputFeed.ReleasePointer();
        Frames(2);
    }

    protected static void Swipe(int fromX, int fromY, int toX, int toY) => Mouse.Drag(PointOf(fromX, fromY), PointOf(toX, toY));

    protected static void Frames(int count) => Step(count, 1 / 60f);

    protected static string RowOf(int y)
    {
        var tiles = Rules.BoardState.Tiles;
        return string.Concat(Enumerable.Range(0, tiles.Width)
            .Select(x => (tiles[x, y] as StandardColour_Tile)?.Colour.ToString()[0] ?? '.'));
    }

    protected static Vector2 PlaceOf(Int2 square)
    {
        var at = PictureOf(square).Transform.Position;
        return new(at.X, at.Y);
    }
}
