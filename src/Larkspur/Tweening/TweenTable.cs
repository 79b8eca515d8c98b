namespace Larkspur.Tweening;

/// <summary>
/// A list of tween records that never moves them, so that a callback may create tweens while a record is being stepped.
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

    /// <summary>Forgets all records and gives their memory back.</summary>
    public void Clear()
    {
        blocks.Clear();
        Count = 0;
    }
}
