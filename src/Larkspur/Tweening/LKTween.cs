using System.Numerics;
using Engine;

namespace Larkspur.Tweening;

/// <summary>
/// The framework's own small tween engine: plain records in one table, updated once a frame after all components. Screens use the
/// engine's <see cref="Engine.Tween"/> instead.
/// </summary>
[UpdateOrder(int.MaxValue)]
public sealed class LKTween : Component
{
    static LKTween? hook;

    /// <summary>All slots, in use or free. A slot never changes its index.</summary>
    public static TweenTable Tweens { get; } = new();

    /// <summary>Empties the table, and makes sure that it is updated exactly once a frame.</summary>
    public static void Init()
    {
        Tweens.Clear();
        HookIntoFrame();
    }

    [ProgramLoad]
    static void Forget() => Tweens.Clear();

    static void HookIntoFrame()
    {
        if (hook != null) return;
        var holder = new SceneObject(nameof(LKTween));
        Scenes.KeepAcrossScenes(holder);
        hook = holder.AddComponent<LKTween>();
    }

    public static TweenHandle CreateNewTween()
    {
        HookIntoFrame();
        for (int i = 0; i < Tweens.Count; i++)
        {
            ref var slot = ref Tweens[i];
            if (slot.IsAlive) continue;
            slot = new() { IsAlive = true, Generation = slot.Generation + 1 };
            return new(i, slot.Generation);
        }
        Tweens.Add(new() { IsAlive = true, Generation = 1 });
        return new(Tweens.Count - 1, 1);
    }

    /// <summary>Moves a value linearly from its current value to an end value.</summary>
    public static TweenHandle To(Func<Vector3> get, Action<Vector3> set, Vector3 endValue, float duration)
    {
        var handle = CreateNewTween();
        ref var tween = ref Tweens[handle.Index];
        tween.Start = new(get(), 0);
        tween.End = new(endValue, 0);
        tween.Duration = duration;
        tween.SetCallback = (value, _) => set(new(value.X, value.Y, value.Z));
        tween.UpdateCallback = (progress, start, end, _) =>
        {
            var value = Vector4.Lerp(start, end, Math.Clamp(progress, 0, 1));
            set(new(value.X, value.Y, value.Z));
        };
        return handle;
    }

    public static bool IsAlive(TweenHandle handle)
    {
        if (handle.Index < 0 || handle.Index >= Tweens.Count) return false;
        ref var tween = ref Tweens[handle.Index];
        return tween.Generation == handle.Generation && tween.IsAlive;
    }

    /// <summary>Updates the whole table. Tweens that start meanwhile wait for the next frame.</summary>
    public static void UpdateTweens()
    {
        int count = Tweens.Count;
        for (int i = 0; i < count && i < Tweens.Count; i++)
        {
            ref var tween = ref Tweens[i];
            if (!tween.IsAlive || tween.IsPaused || tween.UpdateType != UpdateType.Standard) continue;
            try { tween.Update(Clock.DeltaTime); }
            catch (Exception error)
            {
                // It would fail again in every frame, and hold up the other tweens.
                tween.IsAlive = false;
                EngineLog.Exception(error, tween.Target);
            }
        }
    }

    protected override void Update() => UpdateTweens();

    /// <summary>One tween of the table, changed in place.</summary>
    public struct Tween
    {
        /// <summary>Running or waiting; a slot that isn't alive is free.</summary>
        public bool IsAlive;

        /// <summary>Skipped by the frame update. Sequences start their tweens by clearing this.</summary>
        public bool IsPaused;

        /// <summary>Increases each time the slot is reused.</summary>
        public int Generation;

        public float Duration, CurrentTime;
        public Ease Easing;
        public UpdateType UpdateType;

        /// <summary>Used by <see cref="Ease.AnimationCurve"/>.</summary>
        public AnimationCurve? EasingCurve;

        /// <summary>Used by <see cref="Ease.Custom"/>.</summary>
        public EaseDelegate? CustomEase;

        public LoopType LoopType;
        public int LoopCount;

        /// <summary>Called before the first update in which time passes.</summary>
        public Action? OnStartCallback;

        public Vector4 Start, End;
        public EngineObject? Target;
        public TweenUpdate? UpdateCallback;
        public TweenSet? SetCallback;
        public TweenGet? GetCallback;
        public TweenHandle SequenceParent;

        /// <summary>The first and last slot of a sequence's tweens; a start of 0 means no sequence.</summary>
        public int SequenceStartIndex, SequenceEndIndex;

        /// <summary>When the sequence starts this tween.</summary>
        public float SequenceTweenStartTime;

        public readonly bool IsSequenceTween() => SequenceStartIndex > 0;

        public readonly bool TweenStarted() => CurrentTime > 0;

        /// <summary>Advances the tween; owners of <see cref="UpdateType.Manual"/> tweens call it themselves.</summary>
        public void Update(float deltaTime)
        {
            if (deltaTime > 0 && !TweenStarted()) OnStartCallback?.Invoke();
            CurrentTime += deltaTime;
            if (CurrentTime > Duration)
            {
                IsAlive = false;
                CurrentTime = Duration;
            }
            float progress = EaseAmount(Duration > 0 ? CurrentTime / Duration : 1);
            UpdateCallback?.Invoke(progress, Start, End, Target);
            if (!IsSequenceTween()) return;
            for (int i = SequenceStartIndex; i <= SequenceEndIndex; i++)
            {
                ref var child = ref Tweens[i];
                if (!child.TweenStarted() && child.SequenceTweenStartTime <= CurrentTime) child.IsPaused = false;
            }
        }

        /// <exception cref="InvalidOperationException">
        /// The easing is unknown, or the curve or function that it needs is missing.
        /// </exception>
        public readonly float EaseAmount(float progress) => Easing switch
        {
            Ease.AnimationCurve =>
                (EasingCurve ?? throw new InvalidOperationException("Easing curve has not been set on this tween")).Evaluate(progress),
            Ease.Custom => (CustomEase ?? throw new InvalidOperationException("Easing callback has not been set on this tween"))(progress),
            _ => EaseFunc.Apply(Easing, progress),
        };
    }
}

public readonly record struct TweenBuilder(TweenHandle Handle);

/// <summary>Identifies a tween in the table of <see cref="LKTween"/> until its slot is reused.</summary>
public readonly record struct TweenHandle(int Index, int Generation);

public delegate Vector4 TweenGet(EngineObject? target);

public delegate void TweenSet(Vector4 value, EngineObject? target);

public delegate void TweenUpdate(float progress, Vector4 start, Vector4 end, EngineObject? target);

public enum LoopType { Reset, YoYo }

/// <summary>Whether a tween is updated every frame or by its owner.</summary>
public enum UpdateType { Standard, Manual }
