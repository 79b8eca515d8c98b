using System.Numerics;
using Engine;

namespace Larkspur.Tweening;

public sealed partial class LKTween
{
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

        /// <exception cref="InvalidOperationException">The curve or function that the easing needs is missing, or it is no easing.</exception>
        public readonly float EaseAmount(float progress) => Easing switch
        {
            Ease.AnimationCurve => (EasingCurve ?? throw new InvalidOperationException("Easing curve has not been set on this tween")).Evaluate(progress),
            Ease.Custom => (CustomEase ?? throw new InvalidOperationException("Easing callback has not been set on this tween"))(progress),
            _ => EaseFunc.Apply(Easing, progress),
        };
    }
}
