using Veyra.Core;
using Veyra.Match3;

namespace Veyra.LiveEvents;

// Endless levels are the story's levels, shuffled, recoloured and ever harder. A number gives every player the same level.
public sealed partial class EndlessModeService
{
    const int SeedOffset = 99999;

    /// <summary>
    /// For levels that aren't easy: the largest share of moves that is taken away, and the share of pieces that get stronger.
    /// </summary>
    const float MostMovesTaken = .05f, ShareOfStrongerPieces = .5f;

    /// <summary>The story level that the current one was made from.</summary>
    Match3Level? sourceLevel;

    /// <summary>For developers: the next level is loaded as the endless variation of the story level.</summary>
    public static bool ForceEndlessVariant { get; set; }

    /// <summary>Whether the level in play is an endless one.</summary>
    public bool StartedEndlessMode { get; set; }

    /// <summary>The number of the endless level in play.</summary>
    public int CurrentLevelIndex { get; set; }

    [ProgramLoad]
    static void Init() => ForceEndlessVariant = false;

    /// <inheritdoc cref="GetEndlessLevelID(int, out bool)"/>
    public int GetEndlessLevelID(int endlessLevelNumber) => GetEndlessLevelID(endlessLevelNumber, out _);

    /// <summary>
    /// The story level behind an endless one. All are used once before any is repeated; every few levels there is an easy one.
    /// </summary>
    /// <param name="endlessLevelNumber">From 1.</param>
    public int GetEndlessLevelID(int endlessLevelNumber, out bool easy)
    {
        int number = Math.Max(endlessLevelNumber, 1), lastLevel = VeyraServerSettings.Settings.MaxMatch3Level;
        int[] easyLevels = [.. (Settings.EasyLevels ?? []).Where(level => level <= lastLevel)];
        int period = Settings.EasyLevelGap + 1, easyOnes = easyLevels.Length > 0 ? number / period : 0;
        easy = easyOnes > 0 && number % period == 0;
        if (easy) return Draw(easyLevels, easyOnes - 1);

        // A game that has only the levels that teach has to make do with them.
        int firstLevel = lastLevel > EndlessModeSettings.AutoIgnoredLevels ? EndlessModeSettings.AutoIgnoredLevels + 1 : 1;
        int[] usualLevels = [.. Enumerable.Range(firstLevel, lastLevel - firstLevel + 1).Except(Settings.IgnoredLevels ?? [])];
        return Draw(usualLevels, number - easyOnes - 1);
    }

    /// <param name="convertLevelIndex">If false, the number is that of the story level to vary.</param>
    public async Task<Match3Level> LoadEndlessLevel(int endlessLevelIndex, bool convertLevelIndex = true)
    {
        bool easy = false;
        int storyLevel = convertLevelIndex ? GetEndlessLevelID(endlessLevelIndex, out easy) : endlessLevelIndex;
        UnloadLevel();
        sourceLevel = await VeyraAssets.LoadAssetAsync<Match3Level>($"level_{storyLevel}");
        return await sourceLevel.GenerateLevelVariation(
            new RandomStream((uint)(endlessLevelIndex + SeedOffset)), randomizeColours: true, randomizeOnBoardColours: false,
            easy ? 0 : MostMovesTaken, easy ? 0 : Settings.GetDifficultyIncrease(endlessLevelIndex), ShareOfStrongerPieces);
    }

    public void UnloadLevel()
    {
        VeyraAssets.Release(sourceLevel);
        sourceLevel = null;
    }

    /// <summary>The card at a position in an endless series of decks, each shuffled separately.</summary>
    static int Draw(int[] deck, int place)
    {
        var stream = new RandomStream((uint)(SeedOffset + place / deck.Length));
        for (int last = deck.Length - 1; last > 0; last--)
        {
            int other = stream.Index(last + 1);
            (deck[last], deck[other]) = (deck[other], deck[last]);
        }
        return deck[place % deck.Length];
    }
}
