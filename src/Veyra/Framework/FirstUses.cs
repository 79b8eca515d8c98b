using Veyra.CharacterCreator;
using Veyra.Match3;
using Veyra.StoryScenes;
using static Veyra.Match3.LevelServices;

namespace Veyra.Framework;

/// <summary>
/// Runs what takes longer than a frame the first time, out of sight, before the player gets to it. All of it can run on any
/// thread, and changes nothing.
/// </summary>
public static class FirstUses
{
    public static IReadOnlyList<Action> All { get; } = [PlayLevel, BuildScene, WriteLook];

    /// <summary>The player's next level, with its bonus.</summary>
    static void PlayLevel()
    {
        // It stays loaded, as it will soon be played.
        var level = ContentCatalogue.Load<Match3Level>(Match3LevelService.KeyOf(StoryLevel));
        LevelTrials.Run(level, 1);
        new BoardController(level, new HiddenBoardView(), 1).RunEndOfRoundBonusSequence(BoosterService.BoosterTileLibrary, true).Forget();
    }

    static void BuildScene()
    {
        var scenes = ContentCatalogue.FindLocationsAsync(Screenplay.AllLabel, typeof(Screenplay)).GetAwaiter().GetResult();
        string address = scenes[0].PrimaryKey;
        SceneBuilder.Build(new(address, ContentCatalogue.Load<string>(address + Screenplay.Ending)));
    }

    static void WriteLook() => new CharacterSkinSaveData().GetSaveDataAsJson();
}
