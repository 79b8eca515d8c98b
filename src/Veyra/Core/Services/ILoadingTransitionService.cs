using Larkspur.GameFramework;

namespace Veyra.Core;

/// <summary>Covers the screen while the game goes from one mode to another.</summary>
public interface ILoadingTransitionService : IService
{
    /// <summary>Covers the screen, does the work behind it and uncovers the screen again.</summary>
    Task ShowLoadingTransition(Func<Task?> _loadTask, LoadingTransitionId _transitionId, LoadingTransitionType _type);
}
