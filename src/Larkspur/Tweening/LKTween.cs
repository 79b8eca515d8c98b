using System.Numerics;
using Engine;

namespace Larkspur.Tweening;

/// <summary>
/// The framework's own small tween engine: plain records in one table, stepped once a frame after the updates of components.
/// Screens use the engine's <see cref="Engine.Tween"/> instead.
/// </summary>
[UpdateOrder(int.MaxValue)]
public sealed partial class LKTween : Component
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
}
