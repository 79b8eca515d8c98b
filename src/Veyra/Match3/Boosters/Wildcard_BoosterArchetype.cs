using Veyra.Core;

namespace Veyra.Match3;

/// <summary>Paint that gives all gems of the second most common colour the most common one.</summary>
public partial class Wildcard_BoosterArchetype : BoosterArchetype
{
    /// <summary>Makes the gems that stand there while the paint is on its way.</summary>
    [Authored] internal TileFactory? wildcardFactory;

    /// <summary>What flies to each gem. Without it the gems change by themselves.</summary>
    [Authored] internal SceneObject? gemTargetFX;

    /// <summary>In units a second, and units a second squared.</summary>
    [Authored] internal float initialSpeedFX = 5, accelerationFX = 2;

    [Authored] internal TileFactory? redFactory, greenFactory, blueFactory, yellowFactory, pinkFactory, purpleFactor, orangeFactor;

    BoosterProp? wildcard;

    public override BoosterType BoosterType => BoosterType.Wildcard;

    /// <summary>Gives it the paint pot of the level's screen.</summary>
    public void SetWildcard(SceneObject _wildcard) => wildcard = new(_wildcard);

    public override void OnLevelStart() => RequirePot().Rest("Unactivated", "armed", "ready", "exploded");

    public bool CanReplacePosition(BoardState _boardState, Int2 _pos) => _boardState.Positioning.IsInPlay(_pos)
        && _boardState.Tiles[_pos] is StandardColour_Tile { Frozen: false, Invincible: false };

    /// <summary>The gems that would change colour, wherever the player taps.</summary>
    public List<Int2> GetWildcardReplaceTilePositions(Int2 _rootPosition, BoardState _boardState)
    {
        if (GetPopularColour(1, _boardState) is not { } colour) return [];
        return [.. _boardState.AllPositions.Where(position =>
            _boardState.Tiles[position] is StandardColour_Tile gem && gem.Colour == colour && CanReplacePosition(_boardState, position))];
    }

    public TileFactory? GetColourFactory(TileColour _colour) => _colour switch
    {
        TileColour.Red => redFactory,
        TileColour.Green => greenFactory,
        TileColour.Blue => blueFactory,
        TileColour.Yellow => yellowFactory,
        TileColour.Pink => pinkFactory,
        TileColour.Purple => purpleFactor,
        TileColour.Orange => orangeFactor,
        _ => throw new InvalidOperationException($"There are no gems of colour {_colour}."),
    };

    public override Task<bool> ApplyBooster(Int2 _position, BoardController _boardController, CancellationToken _cancellationToken)
    {
        var board = _boardController.BoardState;
        var squares = GetWildcardReplaceTilePositions(_position, board);
        if (squares.Count == 0 || !board.Positioning.IsInPlay(_position)
            || GetPopularColour(0, board) is not { } colour || GetColourFactory(colour) == null
            || wildcardFactory == null || wildcard is not { IsThere: true } || Stage is null) return Task.FromResult(false);
        AnnounceTap();
        PlayWildcardAnimation(_position, _boardController, squares, colour, _cancellationToken).Forget();
        AnnounceApplied();
        return Task.FromResult(true);
    }

    /// <summary>The colour at a rank among the gems that can change. Those without a colour don't count.</summary>
    TileColour? GetPopularColour(int rank, BoardState board) =>
        board.GetPopularBoardColour(rank, gem => gem.Colour != TileColour.Wildcard && CanReplacePosition(board, gem.Position));

    BoosterProp RequirePot() => wildcard is { IsThere: true } ? wildcard : throw new InvalidOperationException("wildcard not set on " + Name);
}
