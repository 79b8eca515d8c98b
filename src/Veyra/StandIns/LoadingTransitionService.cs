using Veyra.Core;

namespace Veyra.UI;

/// <summary>A stand-in until there are transitions: the work is done in plain sight.</summary>
public sealed class LoadingTransitionService : ILoadingTransitionService
{
    public Task ShowLoadingTransition(Func<Task?> _loadTask, LoadingTransitionId _transitionId, LoadingTransitionType _type) => _loadTask() ?? Task.CompletedTask;
}
