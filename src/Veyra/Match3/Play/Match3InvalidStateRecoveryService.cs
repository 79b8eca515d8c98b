using Larkspur.GameFramework;

namespace Veyra.Match3;

/// <summary>Rescues a board that has no possible move even after shuffling: turns a random tile into a bomb, which can be tapped.</summary>
[DependsOn(typeof(Match3Service))]
public sealed class Match3InvalidStateRecoveryService : Component, IServiceAsync
{
    [Authored] List<AssetReference<TileFactory>> recoveryBombTileFactoryReferences = [];

    Match3Service match3Service = null!;
    TileFactory[] recoveryBombTileFactories = [];

    public string EssentialsLoadingMessage => "Loading recovery bomb tiles";

    public string FinalLoadingMessage => "";

    public async Task InitEssentials()
    {
        recoveryBombTileFactories = await Task.WhenAll(recoveryBombTileFactoryReferences.Select(reference => reference.LoadAssetAsync()));
        if (recoveryBombTileFactories.Length == 0)
            throw new InvalidOperationException("No recovery bomb tile factories set on Match3InvalidStateRecoveryService");
    }

    public Task InitFinal() => Task.CompletedTask;

    public void RecoverNoPossibleMovesState()
    {
        if (match3Service.BoardController is not { } controller)
        {
            EngineLog.Error("No board controller active on match-3 service, ignoring recovery call");
            return;
        }
        var factory = recoveryBombTileFactories[Chance.Range(0, recoveryBombTileFactories.Length)];
        var board = controller.BoardState;
        Int2[] candidates = [.. board.AllPositions
            .Where(position => board.Positioning.CellCanAcceptTile(position) && !GoalAtPosition(position, controller))];
        if (candidates.Length == 0)
        {
            EngineLog.Error("Failed to find non-goal spawn position for recovery bomb tile, game failed");
            return;
        }
        var chosen = candidates[Chance.Range(0, candidates.Length)];
        board.Tiles[chosen]?.Remove();
        board.Spawning.SpawnTile(factory.CreateTile(chosen, board, default));
        board.Moves.NoMovesRecoveryCount++;
    }

    /// <summary>Whether an unfinished goal needs what is there.</summary>
    public static bool GoalAtPosition(Int2 position, BoardController boardController)
    {
        foreach (var goal in boardController.Goals)
            if (!goal.GoalCompete() && goal.GoalAtPosition(boardController.BoardState, position)) return true;
        return false;
    }
}
