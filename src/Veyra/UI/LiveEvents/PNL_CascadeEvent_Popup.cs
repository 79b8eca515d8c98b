using System.Numerics;
using Larkspur.Localisation;
using Veyra.LiveEvents;
using static Veyra.Core.ProgressionEventSettings;

namespace Veyra.UI;

/// <summary>The event that counts gems: prizes stand under glass on rising plinths, each asking for a different colour.</summary>
public sealed class PNL_CascadeEvent_Popup : EventPopup
{
    /// <summary>How far Wim's scales lean to either side, from an empty bar to a full one.</summary>
    const float TipDegrees = 12;

    [Authored] PanelFigure keeper = null!;
    [Authored] GemImageSettings gemImages = null!;
    [Authored] SceneObject showcaseTemplate = null!;
    [Authored] RectTransform row = null!;
    [Authored] UILocLabelBase remark = null!;

    /// <summary>The height of the first plinth and of the last, and the distance between plinths.</summary>
    [Authored] float lowest = 0, highest = 0, pitch = 0;

    readonly List<Showcase> showcases = [];
    List<int> stops = [];

    protected override string Kind => ProgressionEventService.Cascade;

    static CascadeChestData Cascade => Events.CascadeEventChestData;

    protected override void Build()
    {
        var tiers = Chest.ProgressionEventTiers;
        stops = tiers.ConvertAll(Chest.PointsFor);
        showcases.Fill(tiers.Count, showcaseTemplate, row.Object);
        row.SetSize(0, tiers.Count * pitch);
        for (int i = 0; i < tiers.Count; i++)
        {
            float height = float.Lerp(lowest, highest, i / Math.Max(tiers.Count - 1f, 1));
            showcases[i].Show(tiers[i], gemImages.GetGemSprite(Cascade.GetCascadeEventTileType(i)), stops[i], height);
        }
    }

    protected override void Draw(float points, bool isSeen)
    {
        float passed = StopsPassed(stops, points);
        int present = (int)passed;
        keeper.Bend("prop", float.Lerp(-TipDegrees, TipDegrees, passed - present));
        for (int i = 0; i < stops.Count; i++)
        {
            showcases[i].SetState(StateOf(i, Chest.ProgressionEventCurrentClaim, i < present), isSeen);
            showcases[i].ShowProgress(i == present ? (int)points : null);
        }
        remark.Set(Remark());
    }

    LocStruct Remark()
    {
        if (Chest.UnclaimedRewardCount > 0) return "Exhibits_Waiting";
        int next = Chest.CurrentEventTierNumber, missing = stops[next] - Chest.Points;
        if (missing <= 0 || Chest.IsEventOver) return "Exhibits_Done";
        return new(new("Exhibits_Short"), [$"{missing}", gemImages.GetGemDisplayName(Cascade.GetCascadeEventTileType(next), missing != 1)]);
    }
}

/// <summary>One plinth with its prize. The glass lifts when its number is reached.</summary>
public sealed class Showcase : Component
{
    const float LiftSeconds = 0.5f, LiftHeight = 90;

    [Authored] EventPrize prize = null!;
    [Authored] CanvasGroup jar = null!;
    [Authored] Image smallGem = null!, largeGem = null!;
    [Authored] Label number = null!;
    [Authored] ProgressBar bar = null!;

    /// <summary>Shown only on the plinth being filled, and only on the others.</summary>
    [Authored] SceneObject[] presentLook = [];
    [Authored] SceneObject otherLook = null!;
    [Authored] Color waitingColour = Color.White, reachedColour = Color.White;

    Tween lifting;
    int needed;

    public void Show(ProgressionEventTier tier, Sprite? gem, int points, float height)
    {
        needed = points;
        prize.Show(tier);
        smallGem.Sprite = largeGem.Sprite = gem;
        number.Text = $"{points}";
        Object.Rect!.SetSize(1, height);
    }

    public void SetState(PrizeState state, bool isSeen)
    {
        bool isOpen = state != PrizeState.Waiting, opens = isOpen && prize.State == PrizeState.Waiting;
        prize.SetState(state, isSeen);
        number.Color = isOpen ? reachedColour : waitingColour;
        if (!isSeen)
        {
            lifting.Kill();
            Lift(isOpen ? 1 : 0);
        }
        else if (opens)
        {
            Audio.Play("Event_JarLifts");
            lifting = Tween.To(() => 0f, Lift, 1f, LiftSeconds).WithEase(Ease.OutQuad).WithOwner(this);
        }
    }

    /// <param name="reached">Null for all but the plinth being filled.</param>
    public void ShowProgress(int? reached)
    {
        foreach (var part in presentLook) part.SetActive(reached is not null);
        otherLook.SetActive(reached is null);
        if (reached is { } points) bar.Show(points, needed);
    }

    void Lift(float share)
    {
        jar.Alpha = 1 - share;
        jar.Object.Rect!.AnchoredPosition = new Vector2(0, share * LiftHeight);
    }
}
