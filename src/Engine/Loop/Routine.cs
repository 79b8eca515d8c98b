using System.Collections;

namespace Engine;

/// <summary>
/// A coroutine: an enumerator that runs to its first <c>yield</c> at once, and then resumes frame by frame. It may yield null (next frame),
/// a <see cref="FrameCondition"/>, another routine, an enumerator or a task. If one throws, the error is logged and only that routine ends.
/// </summary>
public sealed class Routine
{
    static readonly List<Routine> owned = [];

    readonly Stack<IEnumerator> steps = new();
    readonly Component? owner;
    bool isStepping;

    Routine(Component? owner, IEnumerator steps)
    {
        this.owner = owner;
        this.steps.Push(steps);
    }

    public bool IsRunning { get; private set; } = true;

    /// <summary>The exception that ended the routine, if any.</summary>
    public Exception? Failure { get; private set; }

    public static Routine Start(Component? owner, IEnumerator steps)
    {
        if (owner is { IsOn: false }) throw new InvalidOperationException($"\"{owner.Name}\" is not active and can't run a routine.");
        var routine = new Routine(owner, steps);
        if (owner is not null) owned.Add(routine);
        routine.Run().Forget();
        return routine;
    }

    public void Stop()
    {
        if (!IsRunning) return;
        IsRunning = false;
        owned.Remove(this);
        if (!isStepping) Leave();       // a routine that stops itself still needs its variables until it yields
    }

    void Leave()
    {
        while (steps.TryPop(out var step)) (step as IDisposable)?.Dispose();
    }

    internal static void StopAllOf(Component owner)
    {
        for (int i = owned.Count - 1; i >= 0; i--)
            if (i < owned.Count && ReferenceEquals(owned[i].owner, owner)) owned[i].Stop();
    }

    async Task Run()
    {
        try
        {
            while (IsRunning && steps.TryPeek(out var step))
            {
                isStepping = true;
                bool goesOn = step.MoveNext();
                isStepping = false;
                if (!IsRunning) break;
                if (!goesOn)
                {
                    steps.Pop();
                    continue;
                }
                switch (step.Current)
                {
                    case IEnumerator inner: steps.Push(inner); break;
                    case Routine other: await Wait.While(() => IsRunning && other.IsRunning); break;
                    case EndOfFrame: await Wait.EndOfFrame(); break;
                    case FrameCondition condition: await Wait.While(() => IsRunning && condition.KeepsWaiting); break;
                    case Task task:
                        await Wait.Until(() => !IsRunning || task.IsCompleted);
                        if (task.IsFaulted) await task;         // rethrows, so that the routine fails as well
                        break;
                    default: await Wait.NextFrame(); break;
                }
            }
        }
        catch (Exception error)
        {
            Failure = error;
            EngineLog.Exception(error, owner);
        }
        Stop();
        Leave();
    }
}
