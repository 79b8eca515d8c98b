using Larkspur.Events;
using Larkspur.GameFramework;
using Veyra.Core;
using Veyra.Events;
using Veyra.TaskSystem;
using Veyra.Tutorial;
using Veyra.UI;

namespace Veyra.Tests;

public class ReputationRoadTests
{
    static readonly NarrativeSettings ranks = new() { ReputationRanks = [10, 25, 45, 70] };

    /// <param name="rooms">For each rank from 1, the room of its task, or "-" where it has none.</param>
    [Theory]
    [InlineData("000-", 30, "0 400 700 1000", 775, 15)]
    [InlineData("000-", 0, "0 400 700 1000", 0, 10)]
    [InlineData("0000", 999, "0 400 700 1000 1300", 1300, null)]
    [InlineData("0011", 10, "0 400 700 1100", 400, 15)]
    [InlineData("0011", 35, "0 400 700 1100 1500 1800", 1100, 10)]
    [InlineData("0-00", 35, "0 400 700 1000", 550, 10)]
    [InlineData("----", 35, "", 0, null)]
    public void The_reputation_road_places_the_player_between_two_ranks(string rooms, int reputation, string stops, float at, int? toGo)
    {
        var tasks =
            rooms.Index().Where(rank => rank.Item != '-')
                .Select(rank => new TaskNode { currencyCost = rank.Index + 1, roomID = rank.Item });
        var road = new ReputationRoad(ranks, [.. tasks], reputation, lampSeparation: 300, signSeparation: 400);

        Assert.Equal((stops, at, toGo), (string.Join(' ', road.Stops.Select(stop => stop.X)), road.PlayerX, road.ToGo));
    }
}

public class ReputationTests : RoomTest
{
    static Task Gain(int reputation)
    {
        Rest();
        User.CoreData.Reputation = reputation;
        return PNL_PlayerInfoCard.PlayRewardsAnimation();
    }

    static int PiecesOf(params int[] ranks) =>
        DecorationTasks.All.Where(task => ranks.Contains(task.CurrencyCost)).Sum(task => task.availableItems.Length);

    [Fact]
    public void Ranking_up_shows_the_unlocked_decorations_until_the_player_continues()
    {
        StartGame(Tenant(10) with { LessonsLeft = [FTUESectionId.ReputationEarned1, FTUESectionId.ReputationEarned2] });
        List<ReputationRankUpEvent> told = [];
        EventManager.Listen<ReputationRankUpEvent>((_, rankUp) => told.Add(rankUp));
        var gain = Gain(45);
        Step(10, 0.1f);
        Snap("reputation-gain");
        Click("People are talking about you. Nicely.");
        Rest();
        Rest();
        Rest();
        Snap("rank-up");

        Assert.Equal((2, 3), (Assert.Single(told).ReputationRank, told[0].AvailableDecoTasks));
        Assert.Equal(PiecesOf(1, 2), Scenes.FindAll<Image>().Count(image => image.Name == "Piece"));
        Assert.False(gain.IsCompleted);
        Assert.Single(Texts("0 to go"));
        Click("Continue");
        Await(gain);
        Assert.Single(Texts("15 to go"));
        Assert.True(Service.Get<FTUEService>().HasCompletedFTUE(FTUESectionId.ReputationEarned2));

        Rest();
        Click("15 to go");
        Rest();
        Snap("reputation");
        Assert.Single(Texts("From rank 10"));
        Press(Key.Escape);
        Rest();
        Assert.Null(ModalPanel.Top);

        Gain(60);
        Step(40, 0.1f);
        Assert.Equal(PiecesOf(3), Scenes.FindAll<Image>().Count(image => image.Name == "Piece"));     // without those of earlier ranks
    }

    [Fact]
    public void The_top_rank_has_nothing_left_to_earn_and_tags_in_a_name_are_shown_as_text()
    {
        StartGame(Tenant(745) with { Core = new { FirstName = "<b>Ro" } });
        Await(Gain(800));

        Assert.Single(Texts("At the top"));
        Assert.True(
            PNL_PlayerInfoCard.Instance.SliderTransform.Find("Room/Fill") is RectTransform { Object.ActiveSelf: true, AnchorMax.X: 1 });
        Assert.False(Scenes.FindAll<Label>().Single(label => label.Text == User.CoreData.FullName).HasTags);
        Click("At the top");
        Rest();
        Snap("reputation-top");
        Assert.Equal(2, Texts("At the top").Count());       // on the card, and at the end of the street
    }

    [Fact]
    public void The_player_card_stays_visible_until_its_last_requester_releases_it()
    {
        StartGame(Tenant(0));
        PNL_PlayerInfoCard.IncrementalShow("twice");
        PNL_PlayerInfoCard.IncrementalShow("twice");
        Panels.Hide(UIPanelIds.HubWorldMenu);
        PNL_PlayerInfoCard.DecrementalHide("never asked");
        Rest();
        Assert.False(PNL_PlayerInfoCard.Instance.IsPanelClosed);

        PNL_PlayerInfoCard.DecrementalHide("twice");
        Rest();
        Assert.True(PNL_PlayerInfoCard.Instance.IsPanelClosed);
    }
}
