using System.Numerics;
using Larkspur.GameFramework;
using Larkspur.Localisation;
using Veyra.CharacterCreator;
using Veyra.Core;
using Veyra.EnvironmentCustomisation;
using Veyra.Server;
using static Veyra.CharacterCreator.HeadShotRenderService;

namespace Veyra.UI;

/// <summary>The ranks as an evening street that scrolls sideways: each rank reached lights a lamp.</summary>
public sealed class PNL_Popup_ReputationInfo : UIPanel_Popup_Validated
{
    [Authored] Image playerHeadImage = null!;
    [Authored] Label reputationLabel = null!;
    [Authored] ScrollView street = null!;
    [Authored] RectTransform reputationFill = null!, playerMarker = null!, comingSoonContainer = null!;
    [Authored] SceneObject prizeContainer = null!, apartmentGroupContainer = null!;
    [Authored] SceneObject lampTemplate = null!, signTemplate = null!, stretchTemplate = null!;
    [Authored] SceneObject reputationRemainingContainer = null!;
    [Authored] UILocLabelBase reputationRemainingLabel = null!;
    [Authored] SceneObject debugControls = null!;
    [Authored] InputField reputationRankInput = null!;

    /// <summary>The distance between lamps, on either side of a sign, and at either end of the street.</summary>
    [Authored] float prizeSeparation = 300, apartmentSeparation = 400, margin = 260;

    readonly List<SceneObject> spawned = [];

    public void UI_DebugSetReputation()
    {
        if (!DebugTools.AreAllowed || !int.TryParse(reputationRankInput.Value, out int rank)) return;
        ServerService.User.CoreData.Reputation = DecorationTasks.Ranks.GetReputationFromRank(rank);
        ServerService.User.SaveCoreDataAsync("Debug set reputation").Forget();
        GenerateUI();
    }

    protected override void OnTurnOn()
    {
        base.OnTurnOn();
        playerHeadImage.Sprite = Service.Get<HeadShotRenderService>().HeadshotSprites.GetValueOrDefault(HeadshotType.Happy);
        playerHeadImage.Object.SetActive(playerHeadImage.Sprite != null);
        debugControls.SetActive(DebugTools.AreAllowed);
        GenerateUI();
    }

    protected override void OnHidden() => Clear();

    void Clear()
    {
        spawned.ForEach(Destroy);
        spawned.Clear();
    }

    void GenerateUI()
    {
        Clear();
        int reputation = ServerService.User.CoreData.Reputation;
        var road = new ReputationRoad(DecorationTasks.Ranks, DecorationTasks.All, reputation, prizeSeparation, apartmentSeparation);
        reputationLabel.Text = $"{reputation}";
        reputationRankInput.Value = $"{road.Rank}";

        float end = (road.Stops.Count > 0 ? road.Stops[^1].X : 0) + (road.EndsLocked ? 0 : apartmentSeparation);
        float seen = street.Object.Rect!.Size.X, length = Math.Max(end + 2 * margin, seen);
        street.Content.SetSize(0, length);
        comingSoonContainer.Object.SetActive(!road.EndsLocked);
        MoveTo(comingSoonContainer, end);
        SpawnNodes(road);
        SpawnZones(road, length);

        reputationFill.SetSize(0, margin + road.PlayerX);
        MoveTo(playerMarker, road.PlayerX);
        reputationRemainingContainer.SetActive(road.ToGo is not null);
        reputationRemainingLabel.SetSubstituteStrings($"{road.ToGo}");
        street.Content.AnchoredPosition = new(Math.Clamp(seen / 2 - margin - road.PlayerX, seen - length, 0), 0);
    }

    void SpawnNodes(ReputationRoad road)
    {
        foreach (var stop in road.Stops)
        {
            var node = Spawn(stop.IsSign ? signTemplate : lampTemplate, prizeContainer);
            MoveTo(node.Rect!, stop.X);
            node.GetComponent<UI_ReputationLamp>()?.Show(stop, road.Rank);
            node.GetComponent<UI_ReputationSign>()?.Show(stop, isLocked: road.EndsLocked && stop == road.Stops[^1]);
        }
    }

    /// <summary>A room's stretch starts half a gap after the last lamp of the previous room.</summary>
    void SpawnZones(ReputationRoad road, float length)
    {
        var signs = road.Stops.Where(stop => stop.IsSign).ToList();
        float StartOf(int zone) =>
            zone == 0 ? 0 : zone == signs.Count ? length : margin + signs[zone].X - apartmentSeparation + prizeSeparation / 2;

        for (int zone = 0; zone < signs.Count; zone++)
        {
            var name = VeyraServerSettings.Settings.EnvironmentSettings.RoomsSettings[signs[zone].Task.roomID].Name;
            var stretch = Spawn(stretchTemplate, apartmentGroupContainer).GetComponent<UI_ReputationStretch>()!;
            stretch.Show(name, zone, StartOf(zone), StartOf(zone + 1), street);
        }
    }

    SceneObject Spawn(SceneObject template, SceneObject parent)
    {
        spawned.Add(template.Instantiate(parent));
        return spawned[^1];
    }

    void MoveTo(RectTransform thing, float x) => thing.AnchoredPosition = thing.AnchoredPosition with { X = margin + x };
}

/// <summary>A rank: a street lamp with the furniture that it unlocks in its glass.</summary>
public sealed class UI_ReputationLamp : Component
{
    const float UnreachedOpacity = 0.6f;

    [Authored] Image furnitureImage = null!;
    [Authored] Label rankLabel = null!;
    [Authored] CanvasGroup light = null!, rankBadge = null!;
    [Authored] SceneObject tick = null!;
    [Authored] PriceTag requiredPoints = null!;
    [Authored] AnimationCurve flicker = new();

    public void Show(ReputationRoad.Stop stop, int playerRank)
    {
        bool isReached = stop.Rank <= playerRank, isNext = stop.Rank == playerRank + 1;
        var item = Service.Get<EnvironmentService>().GetDecorationItem(stop.Task.availableItems.FirstOrDefault("ENV_APT01_V03_Table"));
        furnitureImage.Sprite =
            Service.Get<UIIconService>().GetFurnitureCategoryIcon(item?.visualCategory ?? FurnitureVisualCategory.Chair);
        rankLabel.Text = $"{stop.Rank + 1}";
        rankBadge.Alpha = isReached || isNext ? 1 : UnreachedOpacity;
        furnitureImage.Color = Color.White.WithAlpha(rankBadge.Alpha);
        light.Object.SetActive(isReached);
        tick.SetActive(isReached);
        requiredPoints.Object.SetActive(isNext);
        requiredPoints.Show(requiredPoints.Icon.Sprite, $"{DecorationTasks.Ranks.GetReputationFromRank(stop.Rank)}");
        if (stop.Rank != playerRank) return;
        light.Alpha = 0;
        Tween.To(() => 0f, share => light.Alpha = flicker.Evaluate(share), 1f, 1.1f).WithEase(Ease.Linear).WithOwner(this);
    }
}

/// <summary>The photo on two posts at the start of a room's stretch.</summary>
public sealed class UI_ReputationSign : Component
{
    [Authored] Image apartmentImage = null!;
    [Authored] SceneObject lockedLook = null!;
    [Authored] UILocLabelBase caption = null!;

    public void Show(ReputationRoad.Stop stop, bool isLocked)
    {
        apartmentImage.Sprite = Service.Get<UIIconService>().GetRoomIcon(stop.Task.environmentType, stop.Task.environmentIndex);
        lockedLook.SetActive(isLocked);
        caption.SetSubstituteStrings($"{stop.Rank + 1}");
    }
}

/// <summary>The sky and the skyline behind one room's lamps, below a band with its name.</summary>
public sealed class UI_ReputationStretch : Component
{
    /// <summary>The skyline is far away: it scrolls at this fraction of the street's speed.</summary>
    const float SkylineSpeed = 0.5f;

    [Authored] UILocLabelBase title = null!;
    [Authored] Shape band = null!, sky = null!;
    [Authored] Image skyline = null!;

    /// <summary>Stretches use these in turn.</summary>
    [Authored] Palette[] palettes = [];

    ScrollView street = null!;
    float start, width, shownScroll = float.NaN;

    public void Show(LocID name, int number, float start, float end, ScrollView street)
    {
        (this.street, this.start, width) = (street, start, end - start);
        title.Set(name);
        Object.Rect!.AnchoredPosition = new(this.start, 0);
        Object.Rect.SetSize(0, width);
        title.Object.Rect!.SetSize(0, Math.Min(title.Object.Rect.Size.X, width));
        var palette = palettes[number % palettes.Length];
        (band.Color, sky.Color, sky.LowerColor, skyline.Ink) = (palette.band, palette.sky, palette.horizon, palette.skyline);
    }

    protected override void LateUpdate()
    {
        float scroll = -street.Content.AnchoredPosition.X;
        if (scroll == shownScroll) return;
        shownScroll = scroll;
        // The name stays in the middle of the visible part of the stretch.
        float left = Math.Clamp(scroll - start, 0, width), right = Math.Clamp(scroll - start + street.Object.Rect!.Size.X, 0, width);
        float half = title.Object.Rect!.Size.X / 2;
        title.Object.Rect.AnchoredPosition = new Vector2(Math.Clamp((left + right) / 2, half, width - half), 0);
        float tile = skyline.Sprite!.PixelSize.X, behind = (scroll * (1 - SkylineSpeed) - start) % tile;
        skyline.Object.Rect!.AnchoredPosition = skyline.Object.Rect.AnchoredPosition with { X = behind };
    }

    public sealed class Palette
    {
        public Color band, sky, horizon, skyline;
    }
}
