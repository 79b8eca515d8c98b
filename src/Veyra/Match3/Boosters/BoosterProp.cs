using System.Numerics;

namespace Veyra.Match3;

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
