using Larkspur.GameFramework;
using Veyra.Core;
using Veyra.Events;
using Veyra.Match3;

namespace Veyra.Tests.Match3;

/// <summary>From the case file to the fee: what a level takes and pays, on the server.</summary>
public sealed class LevelRoadTests : LevelFlowTest
{
    [Fact]
    public void A_level_is_begun_with_boosters_lost_continued_won_and_paid_and_all_stands_after_a_restart()
    {
        Open(new Player { Level = 14, Chapter = 1, Credits = 30, Items = { ["booster_bomb"] = 2 }, Core = new { Streak = 1 } }, () => SmallLevel(1, 6));
        Log.Clear();
        var ends = Collect<LevelCompleteEvent>();
        ClickObject("Bomb");
        Snap("before");
        Begin();
        Assert.Equal((1, 5), (Boosters.GetTotalOwnedBooster(BoosterType.Bomb), Hearts));
        Assert.Equal(Boosters.GetBoosterSpawnCount(BoosterType.Rocket) + Boosters.GetBoosterSpawnCount(BoosterType.Bomb), CountBombs());
        Snap("play");

        FirstMove();
        Reach(UIPanelIds.EORLose);
        Assert.Equal((4, 0, "3"), (Hearts, User.CoreData.Streak, Read("Goals/Count")));
        Pass(1);
        Snap("lost");
        ClickObject("Continue");
        Reach("PlayLevel");
        Assert.Equal((5, 30), (Rules.TurnsRemaining, User.Currency.CoinTokens));
        StepUntilRest();
        SecondMove();
        Reach("Rewards");
        Pass(2);
        Snap("won");
        Assert.Empty(Faults);
        int fee = Level.RewardedCoins;
        Assert.InRange(fee, 51, 200);       // the level's own 50, and a bonus for the moves that were left
        Assert.Equal($"{fee}", Read("Fee/Coins"));
        Assert.Equal([(Match3GameState.GameLost, 0, 0), (Match3GameState.GameWon, 1, fee)], ends.Select(end => (end.CompleteState, end.ContinuesUsed, end.EORCoinsEarned)));
        ClickObject("Claim");
        StepUntil(() => !FSM_Match3.IsIn("Rewards"), seconds: LongFrame);

        RestartGame();
        Assert.Equal((15, 2, 5), (User.CoreData.Match3Level, User.CoreData.Streak, Hearts));
        Assert.Equal((1, 200 + fee, 18), (User.Currency.Stars, User.Currency.Coins, User.Currency.CoinTokens));
    }
}
