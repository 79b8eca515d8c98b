using Larkspur.GameFramework;

namespace Veyra.Core;

/// <summary>A state that can be entered behind a loading transition.</summary>
public class LoadingAsyncState(
    string name, Func<Task?> onEnterAsync, LoadingTransitionId loadingTransitionId, bool showLoadingTransition)
    : AsyncState(name, showLoadingTransition
        ? () => Service.Get<ILoadingTransitionService>().ShowLoadingTransition(onEnterAsync, loadingTransitionId)
        : onEnterAsync);

/// <summary>The changes between game modes that show a loading transition.</summary>
public enum LoadingTransitionId
{
    EnterMatch3 = 0,
    NextMatch3Level = 1,
    ExitMatch3 = 2,
    EnterNarrativeTask = 3,
    ExitNarrativeTask = 4,
    EnterStyleCustomisation = 5,
    ExitStyleCustomisation = 6,
    VisitFriendHouse = 7,
    LeaveFriendHouse = 8,
    LogInNewUser = 9,
    EnterDecoration = 10,
    ExitDecoration = 11,
    Other = 12,
}

/// <summary>A state that is nothing but a transition.</summary>
public class LoadingTransitionState(string name, Func<Task?>? onEnterAsync) : AsyncState(name, onEnterAsync);

/// <summary>How the screen is covered: by a wipe, or by a picture of the last frame.</summary>
public enum LoadingTransitionType { Default = 0, Rapid = 1 }
