using Larkspur.GameFramework;
using Larkspur.Widgets;
using Veyra.Core;
using Veyra.Events;
using Veyra.Match3;
using Veyra.Server;
using ServedJson = Backend.Server.ServedJson;
using ServerContent = Backend.Server.ServerContent;

namespace Veyra.Tests.Match3;

public sealed class LevelLoadingTests : LevelFlowTest
{
    static Match3LevelService Levels => Service.Get<Match3LevelService>();

    [Theory]
    [InlineData("5:20,7:25", "5=20 7=25")]
    [InlineData("5:20,5:22,", "5=22")]
    [InlineData("no colon", "")]
    [InlineData("5:20, 7:25", null)]
    [InlineData("5,7:25", null)]
    public void Move_count_variants_are_parsed_as_pairs_of_level_and_moves(string text, string? pairs)
    {
        string Read() => string.Join(' ', TurnCountVariants.ParseTurnCountVariantData(text).Select(pair => $"{pair.Key}={pair.Value}"));
        if (pairs is null) Assert.ThrowsAny<Exception>(Read);
        else Assert.Equal(pairs, Read());
    }

    [Fact]
    public void Levels_use_the_move_counts_of_the_variant_assigned_by_the_server()
    {
        ChangeSettings(config => config["match3_turn_counts_variant_4"] = "few", ServerContent.RemoteConfigFile);
        var titleData = (IDictionary<string, ServedJson>)ServerConnection.Embedded.Content.TitleData;
        titleData["1_TurnCountVariants_few"] = new("7:11,8:12");
        StartGame(new Player());
        Assert.Equal((11, 12), (Await(Levels.LoadLevel(7, 0)).TurnCount, Await(Levels.LoadLevel(8, 0)).TurnCount));
    }

    [Fact]
    public void A_replacement_level_is_downloaded_once_and_ignored_if_damaged_or_outside_the_cache()
    {
        ChangeSettings(_ => { });       // its own content, so that a download can be added
        StartGame(new Player());
        int own = Await(Levels.LoadLevel(7, 0)).TurnCount;
        var replacement = GameContent.Load<Match3Level>("level_3").Clone();
        replacement.TurnCount = 77;
        void ServeReplacement(string path) =>
            ((IDictionary<string, byte[]>)ServerConnection.Embedded.Content.Downloads)[path] = BinaryLevelWriter.Write(replacement);
        ServeReplacement("spring/7");
        var remote = new Match3Settings.RemoteLevel { LevelIndex = 7, DownloadPath = "spring/7" };
        VeyraServerSettings.Settings.Match3Settings.RemoteLevels.Add(remote);
        int Load()
        {
            var loading = Levels.LoadLevel(7, 0);
            StepUntilReal(() => loading.IsCompleted);
            return loading.Result.TurnCount;
        }

        Assert.Equal((false, 77, true), (Levels.IsLevelCached(7), Load(), Levels.IsLevelCached(7)));
        Network.Calls.Clear();
        Assert.Equal((77, 0), (Load(), Network.Calls.Count));
        Assert.DoesNotContain(Log, line => line.Message.Contains("://"));

        string file = Path.Combine(AppFolders.Data, "LevelCache", "spring", "7.m3Cache");
        File.Copy(file, Path.Combine(AppFolders.Data, "outside.m3Cache"));
        File.WriteAllBytes(file, [0, 0, 0, 0, 1]);
        Assert.Equal((own, false, 77), (Load(), File.Exists(file), Load()));

        replacement.Cells = [];
        ServeReplacement("spring/8");
        remote.DownloadPath = "spring/8";
        Assert.Equal((own, false), (Load(), Levels.IsLevelCached(7)));

        remote.DownloadPath = "../outside";
        Assert.Equal((false, own), (Levels.IsLevelCached(7), Load()));
    }

    [Fact]
    public void The_stress_test_goes_from_level_to_level_and_shows_errors()
    {
        ComeHome(new Player { Level = 8 });
        var starts = Collect<NewLevelStartedEvent>();
        Level.ToggleAutoWin(true);
        Level.RunStressTest();
        StepUntil(() => starts.Count == 2, frames: 2000, seconds: LongFrame);
        Assert.Equal("level_2", Rules.Level.Name);
        EngineLog.Warning("a warning");
        EngineLog.Error("an error");
        Frames(2);
        Assert.Contains("an error", FullScreenError.CurrentMessage);
        Assert.DoesNotContain("a warning", FullScreenError.CurrentMessage);
    }
}
