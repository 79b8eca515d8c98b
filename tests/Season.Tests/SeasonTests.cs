using Larkspur.GameFramework;
using Veyra.LiveEvents;
using static Veyra.Server.Narrative;

namespace Veyra.Tests.WholeGame;

public sealed class SeasonTests : SeasonPlayer
{
    [Theory]
    [InlineData(0), InlineData(2)]
    public void A_new_player_can_play_through_the_whole_season_and_into_the_competition(float secondsPerCall)
    {
        SecondsPerCall = secondsPerCall;
        PlayUntil(() => User.CoreData.EndlessMatch3Level > 2);

        Assert.True(Tasks.HasReachedEndOfNarrative);
        Assert.True(HasHadANight);
        Assert.True(Service.Get<EndlessModeService>().CompetitionScore > 0);
        Assert.InRange(User.Narrative.GetNarrativeBranchSaveData(NarrativeMode.CustomisationNarrative).TotalCompletedTasks, 20, 81);
        Assert.False(User.IsDevUser);
        Assert.Empty(((string[])["ClaimDailyReward", "ClaimGoals", "ClaimEventRewards", "GiftLife", "PurchaseItem"]).Except(Done));
        AssertPurseAddsUp();
    }
}
