using System.Numerics;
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
    public abstract Task<bool> ApplyBooster(Int2 position, BoardController boardController, CancellationToken cancellationToken);

    /// <summary>The board on screen; null when there is none.</summary>
    protected static IBoosterStage? Stage => Service.TryGet<IBoosterStage>() is { BoardIsShown: true } stage ? stage : null;

    /// <summary>Says that the square is accepted, which disarms the booster.</summary>
    protected void AnnounceTap() => EventManager.Fire(this, new M3_Play_BoosterBoardTapEvent { BoosterType = BoosterType });

    /// <summary>Says that the booster is used up.</summary>
    protected void AnnounceApplied() => EventManager.Fire(this, new M3_Play_BoosterAppliedEvent { BoosterType = BoosterType });
}

/// <summary>What in-level boosters ask of the screen on which they are seen. A service; without it no booster can be applied.</summary>
public interface IBoosterStage
{
    /// <summary>Whether a level is on screen. Everything else here may be asked only then.</summary>
    bool BoardIsShown { get; }

    IStaplerTimings StaplerTimings { get; }

    /// <summary>The screen of the level. Paint flies from where it is, and belongs to it.</summary>
    SceneObject Panel { get; }

    /// <summary>Where the middle of a square is shown.</summary>
    Vector3 BoardToLocalPosition(Int2 position);

    /// <summary>Shows a small explosion on a square.</summary>
    void SpawnBombPFX(Int2 position);

    /// <summary>Makes the view of a gem that was put straight onto the board, and gives it the look of a colour.</summary>
    IWildcardView ShowWildcard(Tile tile, TileColour startColour);
}

/// <summary>The scene object by which a booster is seen at work. It rests where it was when the booster got it.</summary>
sealed class BoosterProp(SceneObject thing)
{
    readonly Vector3 restingPlace = thing.Transform.LocalPosition;

    public Animator? Animator { get; } = thing.GetComponentInChildren<Animator>(includeInactive: true);

    /// <summary>Neither it nor its animator is missing or destroyed.</summary>
    public bool IsThere => thing != null && Animator != null;

    /// <summary>Sets truth parameters of the animator, if that still lives.</summary>
    public void Set(bool value, params ReadOnlySpan<string> parameters)
    {
        if (Animator == null) return;
        foreach (string parameter in parameters) Animator.SetBool(parameter, value);
    }

    /// <summary>Puts it back to rest at once.</summary>
    public void Rest(string state, params ReadOnlySpan<string> parameters)
    {
        thing.Transform.LocalPosition = restingPlace;
        if (!Animator!.Object.ActiveInHierarchy) return;
        Set(false, parameters);
        Animator.Play(state);
    }

    public Task MoveTo(Vector3 place, float seconds, CancellationToken cancel, Ease ease = Ease.Unset) =>
        thing.Transform.TweenPosition(place, seconds).WithEase(ease).Wait(cancel);

    /// <summary>Lets it move back to where it rests; at once when that is cancelled.</summary>
    public async Task Return(float seconds, CancellationToken cancel)
    {
        try { await thing.Transform.TweenLocalPosition(restingPlace, seconds).Wait(cancel); }
        finally
        {
            if (thing != null) thing.Transform.LocalPosition = restingPlace;
        }
    }
}
