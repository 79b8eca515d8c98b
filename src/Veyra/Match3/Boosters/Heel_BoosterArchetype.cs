using System.Numerics;
using Larkspur.Utilities;
using Veyra.Core;

namespace Veyra.Match3;

/// <summary>The stapler: a heel that stamps on one square.</summary>
public class Heel_BoosterArchetype : BoosterArchetype
{
    /// <summary>Enough for every piece that the stapler destroys completely.</summary>
    const int HitsToDestroy = 10;

    BoosterProp? heel;

    public override BoosterType BoosterType => BoosterType.Stapler;

    /// <summary>Tells the booster which object on the level's screen is its heel.</summary>
    public void SetHeel(SceneObject heel) => this.heel = new(heel);

    public override void OnLevelStart() => RequireHeel().Rest("Idle", "ready", "armed", "exploded");

    public override async Task<bool> ApplyBooster(Int2 position, BoardController boardController, CancellationToken cancellationToken)
    {
        if (heel is not { IsThere: true } || Stage is null) return false;
        if (!boardController.BoardState.Positioning.IsInsideBoard(position) || !boardController.CanDamagePosition(position)) return false;
        BoosterActive = true;
        try
        {
            AnnounceTap();
            await PlayHeelDamage(position, cancellationToken);
            var board = boardController.BoardState;
            var tile = board.Tiles[position];
            int hits = tile is null or { TileArchetype.FullyDestroyedByStapler: true } ? HitsToDestroy : 1;
            for (int i = 0; i < hits; i++) boardController.DamagePosition(position, true, out _);
            AnnounceApplied();
            PlayHeelReset(cancellationToken).Forget();
            if (tile is not null) BoardState.InvokeOnGroupTileDamaged([tile], board.Animation.BoardView.AnimationsEnabled);
        }
        catch (OperationCanceledException)
        {
            // The level has ended, so the rest is skipped.
        }
        finally
        {
            BoosterActive = false;
        }
        return true;
    }

    /// <summary>The heel flies over the square and stamps on it.</summary>
    public async Task PlayHeelDamage(Int2 targetTile, CancellationToken cancellationToken)
    {
        var prop = RequireHeel();
        if (Stage is not { } stage) return;
        var target = stage.BoardToLocalPosition(targetTile) with { Z = 0 };
        var timings = stage.StaplerTimings;
        prop.Set(true, "ready");
        await Task.WhenAll(
            prop.MoveTo(target + new Vector3(2, 1, 0), timings.StaplerMoveToTargetTime, cancellationToken, Ease.InOutQuart),
            prop.Animator.WaitForEndAsync(Animator.Hash("Ready"), cancellationToken));
        await Wait.Seconds(timings.StaplerPauseAboveTargetTime, cancellationToken);
        if (!prop.IsThere) return;
        prop.Set(true, "exploded");
        prop.Set(false, "ready");
        await prop.MoveTo(target, timings.StaplerSnapToTargetTime, cancellationToken);
    }

    /// <summary>Returns the heel to its resting place.</summary>
    public async Task PlayHeelReset(CancellationToken cancellationToken)
    {
        var prop = RequireHeel();
        if (Stage is not { } stage) return;
        prop.Set(false, "exploded");
        await Wait.Seconds(stage.StaplerTimings.StaperWaitAfterSnapTime, cancellationToken);
        if (prop.IsThere) await prop.Return(stage.StaplerTimings.StaperResetTime, cancellationToken);
    }

    BoosterProp RequireHeel() => heel is { IsThere: true } ? heel : throw new InvalidOperationException("heel not set on " + Name);
}

/// <summary>The stapler's timings, in seconds.</summary>
public interface IStaplerTimings
{
    float StaplerMoveToTargetTime { get; }

    float StaplerPauseAboveTargetTime { get; }

    float StaplerSnapToTargetTime { get; }

    float StaperWaitAfterSnapTime { get; }

    float StaperResetTime { get; }
}
