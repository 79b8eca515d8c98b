using System.Numerics;

namespace Veyra.Match3;

// What boards and views ask for. These have no pictures yet: whoever waits goes on at once.
partial class Match3EffectsService
{
    /// <summary>A bomb is on its way to a target.</summary>
    public bool HomingBombActiveOnBoard => match3Service.BoardController?.BoardState.MarkedHomingPositions.Count > 0;

    /// <summary>Icons are on their way to their goals.</summary>
    public bool GoalFlyoutActive => false;

    /// <param name="_rotation">In degrees.</param>
    public void SpawnPFX(Match3PFXType _type, Int2 _boardPosition, float _rotation)
    {
        if (match3Service.BoardUI is { } board) SpawnPFX(_type, new Vector2(board.BoardToLocalPosition(_boardPosition).X, board.BoardToLocalPosition(_boardPosition).Y), _rotation);
    }

    /// <inheritdoc cref="SpawnPFX(Match3PFXType, Int2, float)"/>
    public void SpawnPFX(Match3PFXType _type, Vector2 _position, float _rotation) { }

    public void SpawnSwipePFX(TileSwap? _swap) { }

    public void SpawnTileMatchPFX(Tile _tile, TileMatch? _match = null) { }

    /// <summary>Where a match creates a bomb.</summary>
    public void SpawnTileMatchBoosterSpawnPFX(Tile _tile) { }

    /// <inheritdoc cref="SpawnGoalIconFlyout(Sprite?, Vector2, Vector3, float, GoalTarget, CancellationToken)"/>
    public Task SpawnGoalIconFlyout(Sprite? _icon, Vector2 _startPosition, GoalTarget _goalTarget, CancellationToken _cancel) =>
        SpawnGoalIconFlyout(_icon, _startPosition, Vector3.One, 0, _goalTarget, _cancel);

    /// <summary>Sends an icon to a goal, which counts it when it arrives.</summary>
    public Task SpawnGoalIconFlyout(Sprite? _icon, Vector2 _startPosition, Vector3 _startScale, float _startRotation, GoalTarget _goalTarget, CancellationToken _cancel)
    {
        if (match3Service.BoardUI is not { } board) return Task.CompletedTask;
        var goals = board.GoalUI ?? throw new InvalidOperationException("Goal UI is null on match3 boardUI");
        goals.IncrementGoalCount(_goalTarget);
        goals.PulseGoalIcon(_goalTarget);
        goals.IncrementGoal(_goalTarget);
        return Task.CompletedTask;
    }

    /// <inheritdoc cref="SpawnFlyoutIcon(Sprite?, Vector2, Vector2, Vector3, float, CancellationToken)"/>
    public Task SpawnFlyoutIcon(Sprite? _icon, Vector2 _startPosition, Vector2 _endPosition, CancellationToken _cancel) =>
        SpawnFlyoutIcon(_icon, _startPosition, _endPosition, Vector3.One, 0, _cancel);

    public Task SpawnFlyoutIcon(Sprite? _icon, Vector2 _startPosition, Vector2 _endPosition, Vector3 _startScale, float _startRotation, CancellationToken _cancel) => Task.CompletedTask;

    public Task SpawnCoinPFX(Int2 position, int count, CancellationToken cancel)
    {
        IncrementUICashCount(count);
        return Task.CompletedTask;
    }

    public void IncrementUICashCount(int amount) => match3Service.BoardUI?.CurrencyUI?.IncrementCashCount(amount);
}
