using Larkspur.GameFramework;
using Veyra.Core;
using Veyra.Events;
using Veyra.Match3;
using Veyra.UI;

namespace Veyra.Tests.Match3;

/// <summary>The counters and the praise beside the board.</summary>
public sealed class LevelWidgetTests : LevelFlowTest
{
    [Fact]
    public void Goal_icons_count_landed_gems_and_grow_only_so_far_and_the_bonus_counter_stops_at_the_fee()
    {
        Open(new Player { Level = 8 }, () => SmallLevel(5, 9));
        Begin();
        var (goals, target) = (Board.GoalUI!, Rules.Goals.Single().GetTargets().Single());
        for (int i = 0; i < 9; i++) goals.IncrementGoalCount(target);
        float largest = 0;
        for (int i = 0; i < 8; i++)
        {
            goals.PulseGoalIcon(target);
            goals.IncrementGoal(target);
            Frames(5);
            largest = Math.Max(largest, Find("Goals/Picture").Transform.LocalScale.X);
        }
        Assert.InRange(largest, 1.1f, 1.31f);
        Assert.Equal(("1", false), (Read("Goals/Count"), goals.AllGoalsShownCompleted));

        // The bonus on screen may bring more coins than its simulation predicted.
        Board.CurrencyUI!.SetMaxCurrency(7);
        Board.CurrencyUI.IncrementCashCount(5);
        Board.CurrencyUI.IncrementCashCount(5);
        Frames(10);
        Assert.Equal("7", Read("Purse/Coins"));
    }

    [Fact]
    public void Only_listed_combos_are_praised_one_at_a_time_with_a_sound_and_varying_words()
    {
        Open(new Player { Level = 8 }, () => SmallLevel(5, 9));
        Begin();
        var (callout, shown) = (Find("Callout").GetComponent<UIMatch3Callout>()!, Collect<Match3CalloutShownEvent>());
        List<string> words = [], heard = [];
        Audio.Played += heard.Add;
        foreach (int combo in (int[])[2, 6, 7, 7, 99, 99, 99])
        {
            callout.ComboAchieved(combo).Forget();
            callout.ComboAchieved(combo).Forget();
            Pass(0.4f);
            if (combo == 99) words.Add(Read("Callout/Word"));
            Snap($"praise-{combo}");
            Pass(1);
        }
        Assert.Single(heard, "Story_Gavel");        // for one of the two words for 7
        Assert.Equal([1, 2, 2, 5, 5, 5], shown.Select(praise => praise.IntensityLevel));
        Assert.True(words[0] != words[1] && words[1] != words[2], string.Join(", ", words));
    }

    [Fact]
    public void An_event_tier_that_needs_no_points_shows_an_empty_progress_bar()
    {
        Now = FirstDay.AddDays(3);
        ComeHome(new Player { Level = 25, Chapter = 3 });
        var tiers = VeyraServerSettings.Settings.ProgressionEventSettings.FindEvent("LostProperty")!.ProgressionEventTiers!;
        foreach (var tier in tiers) tier.RequiredLevelPoints = 0;
        Open(SmallLevel(5, 9));
        Assert.Equal(("0 / 0", null), (Read("Lost property/Bar"), Seek("Lost property/Bar/Fill")));
    }

    /// <summary>Bombs never replace what a goal needs. Without room, paid ones would never appear.</summary>
    [Fact]
    public void Every_level_has_room_for_all_pre_level_boosters()
    {
        StartGame(new Player());
        var boosters = Match3BoosterService.PreLevelTypes;
        var bombs = boosters.SelectMany(type => Enumerable.Repeat(type, Boosters.GetBoosterSpawnCount(type))).ToList();
        int first = Service.Get<Tutorial.FTUEService>().GetPreGameFTUELevelIndex(FTUESectionId.Match3_Boosters)!.Value;
        Assert.All(Enumerable.Range(first, VeyraServerSettings.Settings.MaxMatch3Level - first + 1), number =>
        {
            var board = new BoardController(GameContent.Load<Match3Level>(Match3LevelService.KeyOf(number)), new HiddenBoardView(), 1);
            Dictionary<Int2, BoosterType> places = [];
            int placed = bombs.Count(bomb => board.AttemptToAddTileToReplacementList(bomb, places, false));
            Assert.True(placed == bombs.Count, $"Level {number} has room for {placed} of {bombs.Count} bombs.");
        });
    }
}
