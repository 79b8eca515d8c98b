using Larkspur.GameFramework;

namespace Veyra.Core;

/// <summary>The tutorial, as other features see it.</summary>
public interface IFTUEService : IService
{
    /// <summary>The section that is running.</summary>
    FTUESectionId? ActiveFTUE { get; }

    bool FTUEActive { get; }

    bool HasCompletedFTUE(FTUESectionId sectionId);

    Task RunFTUE(FTUESectionId sectionId, bool runIfAlreadyCompleted, bool saveCoreDataOnComplete, bool onlySaveSecondaryData = false);

    /// <summary>Ends the running section.</summary>
    /// <param name="markAsComplete">Whether it counts as completed.</param>
    /// <param name="forceClearActiveFTUE">Whether it is over at once, without waiting for its current step.</param>
    void CancelFTUE(bool markAsComplete, bool forceClearActiveFTUE);

    bool LevelHasFTUE(int levelIndex);

    bool HasCompletedLevelFTUE(int levelIndex);

    int? GetPreGameFTUELevelIndex(FTUESectionId ftueSectionId);
}
