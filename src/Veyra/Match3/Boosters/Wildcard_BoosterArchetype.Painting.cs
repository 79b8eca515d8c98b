using System.Numerics;
using Larkspur.Events;

namespace Veyra.Match3;

partial class Wildcard_BoosterArchetype
{
    /// <summary>Until all gems are painted, none of them takes part in the game.</summary>
    const TileHold Waiting = TileHold.Frozen | TileHold.Invincible | TileHold.Unmatchable;

    /// <summary>Paints the gems, those nearest to a square first, and then lets all of them match at once.</summary>
    public async Task PlayWildcardAnimation(Int2 _position, BoardController _boardController, List<Int2> _replacePositions, TileColour _changeColour,
        CancellationToken _cancellationToken)
    {
        if (wildcardFactory == null) throw new InvalidOperationException("wildcardFactory not set on " + Name);
        RequirePot();
        if (Stage is not { } stage) return;
        var board = _boardController.BoardState;
        List<Tile> unpainted = [], painted = [];
        BoosterActive = true;
        try
        {
            List<WildcardTileData> gems = [];
            foreach (var position in _replacePositions)
            {
                var gem = (StandardColour_Tile)board.Tiles[position]!;
                var interim = Replace(gem, wildcardFactory, board);
                unpainted.Add(interim);
                gems.Add(new(interim, stage.ShowWildcard(interim, gem.Colour)));
            }
            await Task.WhenAll(gems.OrderBy(gem => BombDamage.DistanceBetween(gem.Tile.Position, _position)).Select(PaintGem));
            EventManager.Fire("EndWildCardPaintEvent", this);
            LetGo();
            OnLevelStart();
        }
        catch (OperationCanceledException)
        {
            // The level is being left.
        }
        finally
        {
            LetGo();
            BoosterActive = false;
        }

        async Task PaintGem(WildcardTileData gem)
        {
            await FlyTo(gem.View, stage, _cancellationToken);
            if (!stage.BoardIsShown || gem.View.Animator.OrNull() is not { } animator) return;
            animator.SetBool("ready", true);
            await gem.View.RunMatchedAnimation(_changeColour, _cancellationToken);
            if (_cancellationToken.IsCancellationRequested || !stage.BoardIsShown) return;
            Paint(gem.Tile);
            EventManager.Fire("WildCardPaintEvent", this);
        }

        void Paint(Tile interim)
        {
            unpainted.Remove(interim);
            painted.Add(Replace(interim, GetColourFactory(_changeColour)!, board));
        }

        // What the paint hasn't reached, because its view is gone, gets its colour all the same.
        void LetGo()
        {
            while (unpainted.Count > 0) Paint(unpainted[0]);
            if (painted.Count == 0) return;
            foreach (var gem in painted) gem.Release(Waiting);
            painted.Clear();
            board.ForceBoardTickBeforeRest();
        }
    }

    /// <summary>Puts a new tile in the place of another, still out of the game.</summary>
    static Tile Replace(Tile old, TileFactory factory, BoardState board)
    {
        old.Remove();
        var tile = factory.CreateTile(old.Position, board, default);
        tile.Hold(Waiting);
        board.Tiles[old.Position] = tile;
        return tile;
    }

    /// <summary>Paint flies from the level's screen to a gem, faster and faster.</summary>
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
}
