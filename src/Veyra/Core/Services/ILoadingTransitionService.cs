using Larkspur.GameFramework;

namespace Veyra.Core;

/// <summary>Covers the screen while the game goes from one mode to another.</summary>
public interface ILoadingTransitionService : IService
{
    /// <summary>From the moment that a cover begins to close until it is gone.</summary>
    bool IsCovering { get; }

    /// <summary>Covers the screen, does the work behind it and uncovers the screen again, also when the work fails.</summary>
    Task ShowLoadingTransition(
        Func<Task?> loadTask, LoadingTransitionId transitionId, LoadingTransitionType type = LoadingTransitionType.Default);

    /// <summary>Ends while the screen is covered, which it stays for a moment: time to switch what is behind.</summary>
    Task ShowTransition(LoadingTransitionId transitionId, LoadingTransitionType type = LoadingTransitionType.Default);

    /// <summary>Ends when the screen is covered, which it stays until <see cref="AllowTransitionFadeOut"/>.</summary>
    Task StartTransition(LoadingTransitionId transitionId, LoadingTransitionType type = LoadingTransitionType.Default);

    void AllowTransitionFadeOut();
}
