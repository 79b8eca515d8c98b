using System.Numerics;
using Larkspur.Events;
using Veyra.Core;

namespace Veyra.Match3;

/// <summary>Paint that turns all gems of the second most common colour into the most common one.</summary>
public class Wildcard_BoosterArchetype : BoosterArchetype
{
    /// <summary>Makes the placeholders for gems whose paint is on its way.</summary>
    [Authored] internal TileFactory? wildcardFactory;

    /// <summary>The effect that flies to each gem. Without it, the gems just change.</summary>
    [Authored] internal SceneObject? gemTargetFX;

    /// <summary>In units per second, and units per second squared.</summary>
    [Authored] internal float initialSpeedFX = 5, accelerationFX = 2;

    [Authored] internal TileFactory? redFactory, greenFactory, blueFactory, yellowFactory, pinkFactory, purpleFactor, orangeFactor;

    BoosterProp? wildcard;

    public override BoosterType BoosterType => BoosterType.Wildcard;

    /// <summary>Tells the booster which object on the level's screen is its paint pot.</summary>
    public void SetWildcard(SceneObject wildcard) => this.wildcard = new(wildcard);

    public override void OnLevelStart() => RequirePot().Rest("Unactivated", "armed", "ready", "exploded");

    public bool CanReplacePosition(BoardState boardState, Int2 pos) => boardState.Positioning.IsInPlay(pos)
        && boardState.Tiles[pos] is StandardColour_Tile { Frozen: false, Invincible: false };

    /// <summary>The gems that would change colour, wherever the player taps.</summary>
    public List<Int2> GetWildcardReplaceTilePositions(Int2 rootPosition, BoardState boardState)
    {
        if (GetPopularColour(1, boardState) is not { } colour) return [];
        return [.. boardState.AllPositions.Where(position =>
            boardState.Tiles[position] is StandardColour_Tile gem && gem.Colour == colour && CanReplacePosition(boardState, position))];
    }

    public TileFactory? GetColourFactory(TileColour colour) => colour switch
    {
        TileColour.Red => redFactory,
        TileColour.Green => greenFactory,
        TileColour.Blue => blueFactory,
        TileColour.Yellow => yellowFactory,
        TileColour.Pink => pinkFactory,
        TileColour.Purple => purpleFactor,
        TileColour.Orange => orangeFactor,
        _ => throw new InvalidOperationException($"There are no gems of colour {colour}."),
    };

    public override Task<bool> ApplyBooster(Int2 position, BoardController boardController, CancellationToken cancellationToken)
    {
        var board = boardController.BoardState;
        var squares = GetWildcardReplaceTilePositions(position, board);
        if (squares.Count == 0 || !board.Positioning.IsInPlay(position)
            || GetPopularColour(0, board) is not { } colour || GetColourFactory(colour) == null
            || wildcardFactory == null || wildcard is not { IsThere: true } || Stage is null) return Task.FromResult(false);
        AnnounceTap();
        PlayWildcardAnimation(position, boardController, squares, colour, cancellationToken).Forget();
        AnnounceApplied();
        return Task.FromResult(true);
    }

    /// <summary>The colour at a given rank among the gems that can change. Colourless gems don't count.</summary>
    TileColour? GetPopularColour(int rank, BoardState board) =>
        board.GetPopularBoardColour(rank, gem => gem.Colour != TileColour.Wildcard && CanReplacePosition(board, gem.Position));

    BoosterProp RequirePot() =>
        wildcard is { IsThere: true } ? wildcard : throw new InvalidOperationException("wildcard not set on " + Name);

    /// <summary>Until all gems are painted, none of them takes part in the game.</summary>
    const TileHold Waiting = TileHold.Frozen | TileHold.Invincible | TileHold.Unmatchable;

    /// <summary>Paints the gems, those nearest to a given square first, then lets them all match at once.</summary>
    public async Task PlayWildcardAnimation(Int2 centre, BoardController boardController, List<Int2> replacePositions,
        TileColour changeColour, CancellationToken cancellationToken)
    {
        if (wildcardFactory == null) throw new InvalidOperationException("wildcardFactory not set on " + Name);
        RequirePot();
        if (Stage is not { } stage) return;
        var board = boardController.BoardState;
        List<Tile> unpainted = [], painted = [];
        BoosterActive = true;
        try
        {
            List<WildcardTileData> gems = [];
            foreach (var position in replacePositions)
            {
                var gem = (StandardColour_Tile)board.Tiles[position]!;
                var interim = Replace(gem, wildcardFactory, board);
                unpainted.Add(interim);
                gems.Add(new(interim, stage.ShowWildcard(interim, gem.Colour)));
            }
            await Task.WhenAll(gems.OrderBy(gem => BombDamage.DistanceBetween(gem.Tile.Position, centre)).Select(PaintGem));
            EventManager.Fire("EndWildCardPaintEvent", this);
            LetGo();
            OnLevelStart();
        }
        catch (OperationCanceledException)
        {
            // The level has ended.
        }
        finally
        {
            LetGo();
            BoosterActive = false;
        }

        async Task PaintGem(WildcardTileData gem)
        {
            await FlyTo(gem.View, stage, cancellationToken);
            if (!stage.BoardIsShown || gem.View.Animator.OrNull() is not { } animator) return;
            animator.SetBool("ready", true);
            await gem.View.RunMatchedAnimation(changeColour, cancellationToken);
            if (cancellationToken.IsCancellationRequested || !stage.BoardIsShown) return;
            Paint(gem.Tile);
            EventManager.Fire("WildCardPaintEvent", this);
        }

        void Paint(Tile interim)
        {
            unpainted.Remove(interim);
            painted.Add(Replace(interim, GetColourFactory(changeColour)!, board));
        }

        // Gems that the paint can't reach, because their view is gone, still get their colour.
        void LetGo()
        {
            while (unpainted.Count > 0) Paint(unpainted[0]);
            if (painted.Count == 0) return;
            foreach (var gem in painted) gem.Release(Waiting);
            painted.Clear();
            board.ForceBoardTickBeforeRest();
        }
    }

    /// <summary>Replaces a tile with a new one that can't take part in the game yet.</summary>
    static Tile Replace(Tile old, TileFactory factory, BoardState board)
    {
        old.Remove();
        var tile = factory.CreateTile(old.Position, board, default);
        tile.Hold(Waiting);
        board.Tiles[old.Position] = tile;
        return tile;
    }

    /// <summary>Flies paint from the level's screen to a gem, faster and faster.</summary>
    async Task FlyTo(IWildcardView view, IBoosterStage stage, CancellationToken cancel)
    {
        if (gemTargetFX == null) return;
        var paint = gemTargetFX.Instantiate(stage.Panel);
        try
        {
            var place = stage.Panel.Transform.Position with { Z = 0 };
            var end = new Vector3(view.Position, 0);
            paint.Transform.Position = place;
            float speed = initialSpeedFX, left = Vector3.Distance(place, end);
            while (left > 0)
            {
                await Wait.NextFrame(cancel);
                if (!stage.BoardIsShown || paint == null) return;
                speed += accelerationFX * Clock.DeltaTime;
                float step = Math.Min(left, speed * Clock.DeltaTime);
                place += (end - place) * (step / left);
                left -= step;
                paint.Transform.Position = place;
            }
        }
        finally
        {
            EngineObject.Destroy(paint);
        }
    }

    /// <summary>A gem that is being repainted: it has already lost its colour, but still shows the old one.</summary>
    readonly record struct WildcardTileData(Tile Tile, IWildcardView View);
}

/// <summary>The view of a gem that is being repainted.</summary>
public interface IWildcardView
{
    Vector2 Position { get; }

    /// <summary>The first one on the view's object or its children.</summary>
    Animator? Animator { get; }

    /// <summary>Shows the gem changing colour, and completes when it has.</summary>
    Task RunMatchedAnimation(TileColour colour, CancellationToken cancellationToken);
}
