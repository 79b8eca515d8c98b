using static Veyra.Match3.LevelServices;

namespace Veyra.Match3;

/// <summary>Plays the player's next level unseen, so that all that its rules need is ready when it is opened.</summary>
public static class LevelRehearsal
{
    /// <summary>Runs on any thread, and changes nothing.</summary>
    public static void Run()
    {
        // It stays loaded, as it will soon be played.
        var level = ContentCatalogue.Load<Match3Level>(Match3LevelService.KeyOf(StoryLevel));
        LevelTrials.Run(level, 1);
        new BoardController(level, new HiddenBoardView(), 1).RunEndOfRoundBonusSequence(BoosterService.BoosterTileLibrary, true).Forget();
    }
}
