using Engine;

namespace Larkspur.Tweening;

/// <summary>
/// A list of tween records that never moves them in memory, so that a callback can create tweens while a record is being updated.
/// </summary>
public sealed class TweenTable
{
    const int BlockSize = 64;

    readonly List<LKTween.Tween[]> blocks = [];

    public int Count { get; private set; }

    /// <exception cref="ArgumentOutOfRangeException">There is no such slot.</exception>
    public ref LKTween.Tween this[int index]
    {
        get
        {
            if ((uint)index >= (uint)Count) throw new ArgumentOutOfRangeException(nameof(index), index, $"There are {Count} tween slots.");
            return ref blocks[index / BlockSize][index % BlockSize];
        }
    }

    public void Add(LKTween.Tween tween)
    {
        if (Count == blocks.Count * BlockSize) blocks.Add(new LKTween.Tween[BlockSize]);
        this[Count++] = tween;
    }

    /// <summary>Removes all records and frees their memory.</summary>
    public void Clear()
    {
        blocks.Clear();
        Count = 0;
    }
}

/// <summary>
/// A component's tween: defined there, or taken from a preset, whose target, duration and delay can be overridden. Plays a working
/// copy, so that nobody else's tween is affected.
/// </summary>
public sealed class TweenEntry
{
    /// <summary>Stands for the root itself in <see cref="overrideTarget"/>.</summary>
    public const string OverrideTargetThis = "__THIS";

    public TweenData tween = new();
    public TweenPreset? preset;
    public string entryName = "";
    public string overrideTarget = "";
    public float overrideDuration = -1;
    public float overrideDelay = -1;

    /// <summary>A label for authors.</summary>
    public string group = "";

    TweenData? currentTween;

    /// <summary>The working copy, created on first use.</summary>
    public TweenData Tween
    {
        get
        {
            if (currentTween != null) return currentTween;
            currentTween = (preset.OrNull()?.Tween ?? tween).Clone();
            currentTween.SetTargetOverride(overrideTarget.Length == 0 ? null : overrideTarget == OverrideTargetThis ? "" : overrideTarget);
            currentTween.SetDurationOverride(overrideDuration >= 0 ? overrideDuration : -1);
            currentTween.SetDelayOverride(overrideDelay >= 0 ? overrideDelay : -1);
            return currentTween;
        }
    }

    public bool HasPreset => preset != null;

    [NotAuthored] public TweenPreset? Preset { set => preset = value; }

    /// <summary>The override of the preset's duration; -1 if there is none.</summary>
    public float OverrideDuration => HasPreset ? overrideDuration : -1;

    public float OverrideDelay => HasPreset ? overrideDelay : -1;

    /// <summary>Makes the next use create a new working copy.</summary>
    public void ResetCurrentTween() => currentTween = null;

    public TweenEntry Clone() => new()
    {
        tween = tween.Clone(),
        preset = preset,
        overrideTarget = overrideTarget,
        overrideDuration = overrideDuration,
        overrideDelay = overrideDelay,
        group = group,
    };
}
