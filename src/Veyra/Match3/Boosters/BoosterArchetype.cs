using Larkspur.Events;
using Larkspur.GameFramework;
using Veyra.Core;
using Veyra.Events;

namespace Veyra.Match3;

/// <summary>
/// A tool that the player arms during a level and applies to a square. One asset for each lives as long as the program; the
/// screen of the level gives it the scene object by which it is seen at work. Main thread only.
/// </summary>
public abstract class BoosterArchetype : SettingsAsset
{
    public abstract BoosterType BoosterType { get; }

    /// <summary>It is at work. Until it has ended, no booster is applied.</summary>
    [NotAuthored] public bool BoosterActive { get; protected set; }

    public void Init() => BoosterActive = false;

    /// <summary>Puts its scene object back to rest.</summary>
    public abstract void OnLevelStart();

    /// <summary>Applies it to a square.</summary>
    /// <returns>False when it can't act there; then nothing has happened, and the tap is an ordinary one.</returns>
    public abstract Task<bool> ApplyBooster(Int2 _position, BoardController _boardController, CancellationToken _cancellationToken);

    /// <summary>The board on screen; null when there is none.</summary>
    protected static IBoosterStage? Stage => Service.TryGet<IBoosterStage>() is { BoardIsShown: true } stage ? stage : null;

    /// <summary>Says that the square is accepted, which disarms the booster.</summary>
    protected void AnnounceTap() => EventManager.Fire(this, new M3_Play_BoosterBoardTapEvent { BoosterType = BoosterType });

    /// <summary>Says that the booster is used up.</summary>
    protected void AnnounceApplied() => EventManager.Fire(this, new M3_Play_BoosterAppliedEvent { BoosterType = BoosterType });
}
