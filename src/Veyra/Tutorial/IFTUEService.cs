using Larkspur.GameFramework;

namespace Veyra.Core;

/// <summary>The tutorial, as other features see it.</summary>
public interface IFTUEService : IService
{
    /// <summary>The section that is running.</summary>
    FTUESectionId? ActiveFTUE { get; }

    bool FTUEActive { get; }

    bool HasCompletedFTUE(FTUESectionId _sectionId);

    Task RunFTUE(FTUESectionId _sectionId, bool _runIfAlreadyCompleted, bool _saveCoreDataOnComplete, bool _onlySaveSecondaryData = false);

    /// <summary>Ends the running section.</summary>
    /// <param name="_markAsComplete">Whether it counts as completed.</param>
    /// <param name="_forceClearActiveFTUE">Whether it is over at once, without waiting for its present step.</param>
    void CancelFTUE(bool _markAsComplete, bool _forceClearActiveFTUE);

    bool LevelHasFTUE(int _levelIndex);

    bool HasCompletedLevelFTUE(int _levelIndex);

    int? GetPreGameFTUELevelIndex(FTUESectionId _ftueSectionId);
}
