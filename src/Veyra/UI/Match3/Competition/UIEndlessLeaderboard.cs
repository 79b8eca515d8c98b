using System.Globalization;
using Larkspur.GameFramework;
using Larkspur.Utilities;
using Veyra.CharacterCreator;
using Veyra.Core;
using Veyra.Server;
using Veyra.StoryScenes;
using static Veyra.Match3.LevelServices;

namespace Veyra.UI;

/// <summary>
/// The players in the week's competition, best first. This device remembers the last rank it showed, and the player's plate
/// slides from there to the current one. Ranks start at 0; -1 means none.
/// </summary>
public sealed class UIEndlessLeaderboard : BaseBehaviour
{
    public enum LeaderboardState { None = 0, PlayerRankIncrease = 1, PlayerRankDecrease = 2 }

    const string LastRankKey = "CompetitionLBLastSeen", LastGroupKey = "CompetitionLBLastGroup";
    const float SlideSeconds = 1;

    /// <summary>Copied into the list for each of the other players.</summary>
    [Authored] UILeaderboardCard cardTemplate = null!;
    [Authored] UILeaderboardCard playerLeaderboardCard = null!;
    [Authored] ScrollView scrollRect = null!;
    [Authored] VerticalLayoutGroup layoutGroup = null!;
    [Authored] AnimationCurve playerCardAnim = new(new CurveKey(0, 0), new CurveKey(1, 1));

    readonly List<UILeaderboardCard> leaderboardCards = [];
    int storedNewRank = -1, storedOldRank = -1, storedPlayerScore, loadingCounter;
    int? overriddenPlayerScore;

    /// <summary>Raised as the plate starts to move, so that a figure can cheer or sigh along.</summary>
    public event Action<LeaderboardState>? onAnimationComplete;

    public UILeaderboardCard PlayerCard => playerLeaderboardCard;

    /// <summary>A rank from another group doesn't count.</summary>
    public static int LastSeenRank
    {
        get => Endless.IsInCompetition && Preferences.GetText(LastGroupKey, "") == Endless.CurrentGroup
            ? Preferences.GetInt(LastRankKey, -1) : -1;
        set
        {
            Preferences.SetInt(LastRankKey, value);
            Preferences.SetText(LastGroupKey, Endless.CurrentGroup);
        }
    }

    /// <summary>Fills the list, with the player's plate at the last rank shown. A player who isn't in the list comes last.</summary>
    public async Task Initialise(bool forceUseCache, CancellationToken cancel = default)
    {
        Object.SetActive(true);
        ResetLeaderboard();
        try
        {
            if (!forceUseCache) ShowLoading();
            if (!forceUseCache) await Endless.RefreshLeaderboard().WaitAsync(cancel);
        }
        finally { StopLoading(); }
        if (Endless.CompetitionLeaderboard?.leaderboardEntries is not { } entries) return;

        storedNewRank = Endless.PlayerRank;
        int others = 0;
        for (int rank = 0; rank < entries.Length; rank++)
        {
            if (rank == storedNewRank) continue;
            if (others == leaderboardCards.Count) leaderboardCards.Add(cardTemplate.Instantiate(layoutGroup.Object));
            var card = leaderboardCards[others];
            card.Initialise(rank + 1, entries[rank].score, localPlayer: false);
            card.SetPlayer(entries[rank].name, entries[rank].playerID);
            card.Transform.SiblingIndex = others++;
        }

        // Once the prize is claimed, the medals are gone from the record, but not from the list.
        storedPlayerScore = Endless.IsInCompetition || storedNewRank < 0 ? Endless.CompetitionScore : entries[storedNewRank].score;
        storedOldRank = storedNewRank < 0 ? -1 : Math.Min(LastSeenRank, others);
        PlayerCard.Initialise(storedNewRank + 1, overriddenPlayerScore ?? storedPlayerScore, localPlayer: true);
        PlayerCard.Transform.SiblingIndex = storedOldRank >= 0 ? storedOldRank : storedNewRank >= 0 ? storedNewRank : others;
        Layouts.Rebuild(scrollRect.Content);
        FocusOnPlayer();
        LastSeenRank = storedNewRank;
    }

    /// <summary>Cancelling puts all plates in their places at once.</summary>
    public async Task PlayRankAnimation(CancellationToken cancel = default)
    {
        var (from, to) = (storedOldRank, storedNewRank);
        bool moves = from >= 0 && from != to;
        var change = to < from ? LeaderboardState.PlayerRankIncrease : LeaderboardState.PlayerRankDecrease;
        onAnimationComplete?.Invoke(moves ? change : LeaderboardState.None);
        if (!moves) return;

        // The layout moves every card to its new place at once; the visible plates slide there from the old one.
        float step = PlayerCard.Object.Rect!.Size.Y + layoutGroup.Spacing;
        PlayerCard.Transform.SiblingIndex = storedOldRank = to;
        Layouts.Rebuild(scrollRect.Content);
        for (float time = 0; time < SlideSeconds && !cancel.IsCancellationRequested; time += Clock.DeltaTime)
        {
            Displace(from, to, step * (1 - playerCardAnim.Evaluate(time / SlideSeconds)));
            FitPlayerCard();
            await Wait.NextFrame();
        }
        Displace(from, to, 0);
    }

    public void SetPlayerScoreOverride(int score)
    {
        overriddenPlayerScore = score;
        PlayerCard.SetScore(score);
    }

    public void ResetPlayerScoreOverride()
    {
        overriddenPlayerScore = null;
        PlayerCard.SetScore(storedPlayerScore);
    }

    public void ShowLoading()
    {
        loadingCounter++;
        AsyncCall.ShowLoadingScreen(AsyncCall.LoadingScreenType.UnobtrusiveLoadingIcon);
    }

    /// <summary>Ends everything that <see cref="ShowLoading"/> has started.</summary>
    public void StopLoading()
    {
        for (; loadingCounter > 0; loadingCounter--) AsyncCall.HideLoadingScreen(AsyncCall.LoadingScreenType.UnobtrusiveLoadingIcon);
    }

    public void ResetLeaderboard()
    {
        foreach (var card in leaderboardCards.Append(PlayerCard)) card.Object.SetActive(false);
        PlayerCard.Transform.SetAsLastSibling();
        storedOldRank = storedNewRank = -1;
    }

    /// <summary>Scrolls the player's plate into the middle.</summary>
    public void FocusOnPlayer() => ScrollToPlayer(tolerance: 0);

    /// <summary>Scrolls just enough to keep the player's plate in the middle half.</summary>
    public void FitPlayerCard() => ScrollToPlayer(tolerance: 0.25f);

    void ScrollToPlayer(float tolerance)
    {
        var (view, content) = (scrollRect.Viewport!, scrollRect.Content);
        float above = view.InverseTransformPoint(PlayerCard.Plate.Position).Y - view.Rect.Center.Y, allowed = tolerance * view.Size.Y;
        float scrolled = content.AnchoredPosition.Y - (above - Math.Clamp(above, -allowed, allowed));
        content.AnchoredPosition = content.AnchoredPosition with { Y = Math.Clamp(scrolled, 0, Math.Max(0, content.Size.Y - view.Size.Y)) };
    }

    /// <param name="step">What remains of the distance between two places.</param>
    void Displace(int from, int to, float step)
    {
        PlayerCard.Plate.AnchoredPosition = new(0, (to - from) * step);
        for (int i = 0; i < leaderboardCards.Count; i++)
            leaderboardCards[i].Plate.AnchoredPosition = new(0, ((i >= to ? 1 : 0) - (i >= from ? 1 : 0)) * step);
    }
}

/// <summary>Makes the figure on its object cheer or sigh as the player's plate slides.</summary>
public sealed class RankReaction : Component
{
    [Authored] UIEndlessLeaderboard leaderboard = null!;
    [Authored] List<string> increaseRankAnimIDs = ["Win_Cheer", "Win_Flourish", "Thumb"];
    [Authored] string decreaseRankAnimID = "Lose_Sigh";

    protected override void OnEnable() => leaderboard.onAnimationComplete += AnimationComplete;

    protected override void OnDisable() => leaderboard.onAnimationComplete -= AnimationComplete;

    void AnimationComplete(UIEndlessLeaderboard.LeaderboardState state)
    {
        if (state == UIEndlessLeaderboard.LeaderboardState.None) return;
        bool hasRisen = state == UIEndlessLeaderboard.LeaderboardState.PlayerRankIncrease;
        GetComponent<PanelFigure>()!.Play(hasRisen ? increaseRankAnimIDs[Chance.Range(0, increaseRankAnimIDs.Count)] : decreaseRankAnimID);
    }
}

/// <summary>One player's plate: rank, name, medals, and the prize for that rank.</summary>
public sealed class UILeaderboardCard : BaseBehaviour
{
    /// <summary>The visible part. It can slide while the card keeps its place in the list.</summary>
    [Authored] RectTransform plate = null!;

    [Authored] Label rankLabel = null!, medalLabel = null!, nameLabel = null!, scoreLabel = null!, rewardLabel = null!;
    [Authored] Transform playerMedalLocation = null!;
    [Authored] Image medalImage = null!, rewardImage = null!;
    [Authored] UI_ActorPortrait portrait = null!;

    /// <summary>One for each of the first ranks. The last credits sprite also serves all lower ranks.</summary>
    [Authored] List<Sprite> medalIcons = [], creditsSprites = [];

    /// <summary>For strangers. The same name always gets the same icon.</summary>
    [Authored] List<Sprite> playerIcons = [];

    public RectTransform Plate => plate;

    public Transform PlayerMedalLocation => playerMedalLocation;

    public Transform PlayerRewardLocation => rewardImage.Transform;

    public Sprite? PlayerRewardSprite => rewardImage.Sprite;

    /// <param name="rank">Starts at 1. With 0, no rank, medal or prize is shown.</param>
    public void Initialise(int rank, int score, bool localPlayer)
    {
        Object.SetActive(true);
        bool hasMedal = rank >= 1 && rank <= medalIcons.Count;
        medalImage.Object.SetActive(hasMedal);
        if (hasMedal) medalImage.Sprite = medalIcons[rank - 1];
        medalLabel.Text = rank.ToString(CultureInfo.InvariantCulture);
        rankLabel.Text = hasMedal ? "" : rank >= 1 ? medalLabel.Text : "–";
        SetScore(score);
        ShowReward(rank, rank >= 1 ? ServerService.GetCatalogItem(Endless.GetRewardFromRank(rank - 1)) : null);
        if (localPlayer)
            portrait.ShowPicture(Service.Get<HeadShotRenderService>().HeadshotSprites[HeadShotRenderService.HeadshotType.Happy]);
    }

    public void SetScore(int score) => scoreLabel.Text = score.ToString(CultureInfo.InvariantCulture);

    /// <summary>Another player chose the name, so it is shown literally, without markup.</summary>
    /// <param name="id">A neighbour's id is that of an actor in the story.</param>
    public void SetPlayer(string name, string id)
    {
        (nameLabel.HasTags, nameLabel.Text) = (false, PlainText.NameOf(name));
        if (Service.Get<NarrativeAssetsService>().ActorDatabase.GetCharacterData(id) is not null) portrait.Show(id);
        else portrait.ShowPicture(playerIcons[(int)((uint)TextHash.Of(name) % playerIcons.Count)]);
    }

    void ShowReward(int rank, ICatalogItem? bundle)
    {
        (Sprite? Picture, int Amount) reward = bundle switch
        {
            { BundleCurrencies: [{ Id: Currency.CoinTokensCode } credits, ..] } =>
                (creditsSprites[Math.Min(rank, creditsSprites.Count) - 1], credits.Quantity),
            { BundleCurrencies: [var money, ..] } => (RewardLook.OfCurrency(money.Id, money.Quantity).Sprite, money.Quantity),
            { BundleItems: [var item, ..] } => (RewardImageSettings.Current.GetItemSprite(item.Id), item.Quantity),
            _ => default,
        };
        (rewardImage.Sprite, rewardImage.Enabled) = (reward.Picture, reward.Picture is not null);
        rewardLabel.Text = reward.Picture is null ? "" : reward.Amount.ToString(CultureInfo.InvariantCulture);
    }
}
