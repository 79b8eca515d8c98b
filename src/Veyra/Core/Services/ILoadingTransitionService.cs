using Larkspur.GameFramework;

namespace Veyra.Core;

/// <summary>Covers the screen while the game goes from one mode to another.</summary>
public interface ILoadingTransitionService : IService
{
    /// <summary>True from when the cover starts to close until it is gone.</summary>
    bool IsCovering { get; }

    /// <summary>Covers the screen, runs the task behind it and uncovers the screen again, even if the task fails.</summary>
    Task ShowLoadingTransition(
        Func<Task?> loadTask, LoadingTransitionId transitionId, LoadingTransitionType type = LoadingTransitionType.Default);

    /// <summary>Completes while the screen is covered. It stays covered for a moment, to switch what is behind.</summary>
    Task ShowTransition(LoadingTransitionId transitionId, LoadingTransitionType type = LoadingTransitionType.Default);

    /// <summary>Completes when the screen is covered. It stays covered until <see cref="AllowTransitionFadeOut"/>.</summary>
    Task StartTransition(LoadingTransitionId transitionId, LoadingTransitionType type = LoadingTransitionType.Default);

    void AllowTransitionFadeOut();
}
