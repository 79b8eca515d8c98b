namespace Veyra.Core;

/// <summary>The ways from one mode of the game to another that show a loading transition.</summary>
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
