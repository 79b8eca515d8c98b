using System.Runtime.ExceptionServices;
using Engine;

namespace Larkspur.UIPanels;

/// <summary>Lets a routine wait for a task, and fail with it.</summary>
public sealed class TaskYieldInstruction(Task _task) : FrameCondition
{
    readonly Task task = _task;

    public override bool KeepsWaiting
    {
        get
        {
            if (task.Exception is { } failure) ExceptionDispatchInfo.Throw(failure.InnerExceptions.Count == 1 ? failure.InnerException! : failure);
            return !task.IsCompleted;
        }
    }
}
