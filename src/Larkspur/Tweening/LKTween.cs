using System.Numerics;
using Engine;

namespace Larkspur.Tweening;

/// <summary>
/// The framework's own small tween engine: plain records in one table, stepped once a frame after the updates of components.
/// Screens use the engine's <see cref="Engine.Tween"/> instead.
/// </summary>
[UpdateOrder(int.MaxValue)]
public sealed class LKTween : Component
{
    static LKTween? hook;

    /// <summary>All slots, in use or free. A slot never changes its index.</summary>
    public static TweenTable Tweens { get; } = new();

    /// <summary>Empties the table and makes sure that it is stepped, once, in each frame.</summary>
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

    /// <summary>Moves a value from where it is to an end value, evenly.</summary>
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

    /// <summary>Steps the whole table. Tweens that begin meanwhile wait for the next frame.</summary>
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
                // It would fail again in every frame, and keep the others from their turn.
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

        /// <summary>The frame step leaves it out. Sequences start their tweens by clearing it.</summary>
        public bool IsPaused;

        /// <summary>Grows each time the slot is used again.</summary>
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

        /// <summary>Runs before the first step that takes time.</summary>
        public Action? OnStartCallback;

        public Vector4 Start, End;
        public EngineObject? Target;
        public TweenUpdate? UpdateCallback;
        public TweenSet? SetCallback;
        public TweenGet? GetCallback;
        public TweenHandle SequenceParent;

        /// <summary>Slots of a sequence's tweens, both included; a start of 0 means no sequence.</summary>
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
        /// The curve or function that the easing needs is missing, or it is no easing.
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

/// <summary>Names a tween in the table of <see cref="LKTween"/>, for as long as its slot isn't used again.</summary>
public readonly record struct TweenHandle(int Index, int Generation);

public delegate Vector4 TweenGet(EngineObject? target);

public delegate void TweenSet(Vector4 value, EngineObject? target);

public delegate void TweenUpdate(float progress, Vector4 start, Vector4 end, EngineObject? target);

public enum LoopType { Reset, YoYo }

/// <summary>Who steps a tween: the frame, or its owner.</summary>
public enum UpdateType { Standard, Manual }
