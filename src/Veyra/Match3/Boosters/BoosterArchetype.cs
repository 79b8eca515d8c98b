using System.Numerics;
using Larkspur.Events;
using Larkspur.GameFramework;
using Veyra.Core;
using Veyra.Events;

namespace Veyra.Match3;

/// <summary>
/// A tool that the player arms during a level and applies to a square. There is one asset for each, which lives as long as the
/// program; the level's screen gives it the scene object that shows it at work. Main thread only.
/// </summary>
public abstract class BoosterArchetype : SettingsAsset
{
    public abstract BoosterType BoosterType { get; }

    /// <summary>Whether it is at work. Meanwhile, no booster can be applied.</summary>
    [NotAuthored] public bool BoosterActive { get; protected set; }

    public void Init() => BoosterActive = false;

    /// <summary>Resets its scene object.</summary>
    public abstract void OnLevelStart();

    /// <summary>Applies it to a square.</summary>
    /// <returns>False if it can't be used there; then nothing has happened, and the tap is an ordinary one.</returns>
    public abstract Task<bool> ApplyBooster(Int2 position, BoardController boardController, CancellationToken cancellationToken);

    /// <summary>The board on screen; null when there is none.</summary>
    protected static IBoosterStage? Stage => Service.TryGet<IBoosterStage>() is { BoardIsShown: true } stage ? stage : null;

    /// <summary>Announces that the square is accepted, which disarms the booster.</summary>
    protected void AnnounceTap() => EventManager.Fire(this, new M3_Play_BoosterBoardTapEvent { BoosterType = BoosterType });

    /// <summary>Announces that the booster is used up.</summary>
    protected void AnnounceApplied() => EventManager.Fire(this, new M3_Play_BoosterAppliedEvent { BoosterType = BoosterType });
}

/// <summary>What in-level boosters need from the screen that shows them. Without this service, no booster can be applied.</summary>
public interface IBoosterStage
{
    /// <summary>Whether a level is on screen. Use the other members only then.</summary>
    bool BoardIsShown { get; }

    IStaplerTimings StaplerTimings { get; }

    /// <summary>The level's screen. Paint flies from its position, and is its child.</summary>
    SceneObject Panel { get; }

    /// <summary>The local position of a square's centre.</summary>
    Vector3 BoardToLocalPosition(Int2 position);

    /// <summary>Shows a small explosion on a square.</summary>
    void SpawnBombPFX(Int2 position);

    /// <summary>Creates the view of a gem that was put straight onto the board, in a given colour.</summary>
    IWildcardView ShowWildcard(Tile tile, TileColour startColour);
}

/// <summary>The scene object that shows a booster at work. It rests where it was when the booster got it.</summary>
sealed class BoosterProp(SceneObject thing)
{
    readonly Vector3 restingPlace = thing.Transform.LocalPosition;

    public Animator? Animator { get; } = thing.GetComponentInChildren<Animator>(includeInactive: true);

    /// <summary>Whether both the object and its animator exist.</summary>
    public bool IsThere => thing != null && Animator != null;

    /// <summary>Sets boolean parameters of the animator, if it still exists.</summary>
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

    /// <summary>Moves it back to its resting place; at once when cancelled.</summary>
    public async Task Return(float seconds, CancellationToken cancel)
    {
        try { await thing.Transform.TweenLocalPosition(restingPlace, seconds).Wait(cancel); }
        finally
        {
            if (thing != null) thing.Transform.LocalPosition = restingPlace;
        }
    }
}
