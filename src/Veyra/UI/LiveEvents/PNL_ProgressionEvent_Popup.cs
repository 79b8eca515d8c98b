using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Localisation;
using Veyra.Core;
using Veyra.Events;
using Veyra.LiveEvents;
using static Veyra.Core.ProgressionEventSettings;

namespace Veyra.UI;

/// <summary>The event that counts wins: prizes hang on tags from Ines's rail, each above its stop on the bar.</summary>
public sealed class PNL_ProgressionEvent_Popup : EventPopup
{
    [Authored] SceneObject tagTemplate = null!;

    /// <summary>Lays out the tags, and is scaled down if there are too many.</summary>
    [Authored] RectTransform rail = null!;
    [Authored] SceneObject tagParent = null!;
    [Authored] RectTransform fill = null!;
    [Authored] UILocLabelBase remark = null!;

    /// <summary>The distance from the start of the bar to its first stop, and between stops.</summary>
    [Authored] float firstStop = 0, pitch = 0;

    readonly List<LuggageTag> tags = [];
    readonly HashSet<string> toldScenes = [];
    List<int> stops = [];

    protected override string Kind => ProgressionEventService.Progression;

    /// <summary>A prize with a scene waits until the player is at home, since a scene would end a level.</summary>
    protected override bool MayClaim => base.MayClaim && (FSM_HubWorld.InMainMenu || UntoldScenes is []);

    /// <summary>The scenes of reached but unclaimed tiers that haven't been played yet.</summary>
    List<string> UntoldScenes =>
    [
        .. Chest.ProgressionEventTiers.GetRange(Chest.ProgressionEventCurrentClaim + 1, Chest.UnclaimedRewardCount)
            .Select(tier => tier.NarrativeSceneInfo.NarrativeScene?.AddressablePath ?? "")
            .Where(scene => scene != "" && !toldScenes.Contains(scene)),
    ];

    /// <summary>A tier may come with a scene, which is played before its prize can be taken.</summary>
    public override void UI_Claim()
    {
        if (UntoldScenes is [_, ..] scenes) Tell(scenes).Forget();
        else base.UI_Claim();
    }

    protected override void OnInit_Validated()
    {
        base.OnInit_Validated();
        VeyraServerSettings.Settings.ProgressionEventSettings.Validate();
    }

    protected override void Build()
    {
        var tiers = Chest.ProgressionEventTiers;
        stops = tiers.ConvertAll(Chest.PointsFor);
        tags.Fill(tiers.Count, tagTemplate, tagParent);
        for (int i = 0; i < tiers.Count; i++) tags[i].Show(tiers[i], stops[i], i);
        rail.SetSize(0, tiers.Count * pitch);
    }

    protected override void Draw(float points, bool isSeen)
    {
        for (int i = 0; i < stops.Count; i++)
            tags[i].SetState(StateOf(i, Chest.ProgressionEventCurrentClaim, stops[i] <= points), stops[i] <= points, isSeen);
        float passed = StopsPassed(stops, points);
        fill.Object.SetActive(passed > 0);
        fill.SetSize(0, Math.Max(passed < 1 ? passed * firstStop : firstStop + (passed - 1) * pitch, fill.Size.Y));
        remark.Set(Remark());
    }

    /// <summary>A scene without a task leads nowhere when it ends, so this brings the player back to the prizes.</summary>
    async Task Tell(List<string> scenes)
    {
        UI_ClosePopup_Confirm();
        foreach (string scene in scenes)
        {
            bool isOver = false;
            var request = new RequestNarrativeViaAddressableKey { narrativeAddress = scene, onNarrativeCompleted = () => isOver = true };
            EventManager.Fire(this, request);
            await Wait.Until(() => isOver, Lifetime);
            toldScenes.Add(scene);
        }
        if (!FSM_HubWorld.InMainMenu) await GameFSM.FSM.ChangeStateAsync(FSM_HubWorld.FSM);
        await FSM_HubWorld.MainMenuEntry;
        await Wait.Until(() => IsPanelClosed, Lifetime);
        if (FSM_HubWorld.InMainMenu && MayClaim) await Events.TryOpenEventPopup(Kind, "NarrativeCompleteAutoOpen", "Hub");
    }

    LocStruct Remark()
    {
        if (Chest.UnclaimedRewardCount > 0) return "LostProperty_Waiting";
        int next = Chest.CurrentEventTierNumber, missing = stops[next] - Chest.Points;
        if (missing <= 0 || Chest.IsEventOver) return "LostProperty_Done";
        if (tags[next].DecorationName is not { } prize)
            return new(new(missing == 1 ? "LostProperty_OneMoreToTag" : "LostProperty_MoreToTag"), [$"{missing}"]);
        return new(new(missing == 1 ? "LostProperty_OneMore" : "LostProperty_More"), [$"{missing}", prize]);
    }
}

/// <summary>A prize on its tag, which swings when the screen opens and while the prize is ready.</summary>
public sealed class LuggageTag : Component
{
    const float SwingDegrees = 6, ReadyDegrees = 2.5f, SwingSeconds = 1.2f, SwingsPerSecond = 1.1f;

    [Authored] EventPrize prize = null!;
    [Authored] EventStop stop = null!;
    [Authored] RectTransform swinging = null!;
    [Authored] Image paper = null!;
    [Authored] Sprite plain = null!, ready = null!;
    [Authored] SceneObject keepsakeBox = null!;

    /// <summary>Its length without a decoration, and with one.</summary>
    [Authored] float length = 0, longLength = 0;

    float age, phase;

    public LocID? DecorationName => prize.DecorationName;

    public void Show(ProgressionEventTier tier, int points, int index)
    {
        (age, phase) = (0, index * 0.9f);
        prize.Show(tier);
        stop.Show(points);
        keepsakeBox.SetActive(prize.HasKeepsake);
        swinging.SetSize(1, prize.HasKeepsake ? longLength : length);
    }

    public void SetState(PrizeState state, bool isReached, bool isSeen)
    {
        prize.SetState(state, isSeen);
        stop.SetReached(isReached, isSeen);
        paper.Sprite = state == PrizeState.Ready ? ready : plain;
    }

    protected override void Update()
    {
        age += Clock.UnscaledDeltaTime;
        float reach = Math.Max(SwingDegrees * (1 - age / SwingSeconds), prize.State == PrizeState.Ready ? ReadyDegrees : 0);
        swinging.LocalAngles = new(0, 0, reach * MathF.Sin(age * SwingsPerSecond * MathF.Tau + phase));
    }
}
