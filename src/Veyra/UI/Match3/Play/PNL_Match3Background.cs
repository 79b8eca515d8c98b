using System.Numerics;
using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.UIPanels;
using Larkspur.Utilities;
using Veyra.Events;
using Veyra.Match3;
using static Veyra.Match3.LevelServices;

namespace Veyra.UI;

/// <summary>The room behind the board. The board's camera draws it, but it stays still while that camera shakes.</summary>
public sealed class PNL_Match3Background : UIPanel
{
    /// <summary>A canvas of its own, with one picture.</summary>
    [Authored] SceneObject? backdropTemplate;

    SceneObject? backdrop;

    // The panel stays open between levels.
    protected override void OnInit() => EventManager.Listen<LevelBoardCreatedEvent>(ShowPlace, this);

    protected override void OnTurnOn()
    {
        if (backdrop == null)
        {
            backdrop = backdropTemplate.Required(this).Instantiate();
            backdrop.GetComponent<Canvas>()!.Camera = Camera.Main;
        }
        backdrop.SetActive(true);
        ShowPlace();
    }

    protected override void OnHidden() => backdrop.OrNull()?.SetActive(false);

    protected override void OnDestroy() => Destroy(backdrop.OrNull());

    void ShowPlace()
    {
        if (backdrop is { IsDestroyed: false, ActiveSelf: true }) backdrop.GetComponentInChildren<Image>()!.Sprite = Effects.Background;
    }
}

/// <summary>
/// On a level with several sections, four bars hide those that aren't in play. Each bar is a window onto a copy of the room, so
/// that the room seems to be in front of the board there.
/// </summary>
public sealed class PNL_Match3SectionBackground : UIPanel
{
    [Authored] RectTransform letterboxTop = null!, letterboxBottom = null!, letterboxLeft = null!, letterboxRight = null!;

    /// <summary>One in each bar, and where all of them have to stay.</summary>
    [Authored] List<Image> rooms = [];
    [Authored] Transform roomPlace = null!;

    BoardController? boardController;
    bool isPlacingDue;

    protected override void OnInit() => EventManager.Listen<LevelBoardDestroyedEvent>(() => SetLetterboxesActive(false), this);

    protected override void OnTurnOn()
    {
        if (boardController is not null) boardController.OnSectionComplete -= FollowSection;
        boardController = LevelFlow.BoardController ?? throw new InvalidOperationException("BoardController is null on Match3Service");
        boardController.OnSectionComplete += FollowSection;
        SetLetterboxesActive(boardController.Level.Sections.Length >= 2);
        foreach (var room in rooms) room.Sprite = Effects.Background;
        PlaceSoon();
    }

    protected override void OnEnable() => Screen.Resized += PlaceSoon;

    protected override void OnDisable() => Screen.Resized -= PlaceSoon;

    protected override void LateUpdate()
    {
        if (!letterboxTop.Object.ActiveSelf) return;
        if (isPlacingDue) UpdateLetterboxPosition(immediate: true).Forget();
        isPlacingDue = false;
        foreach (var room in rooms) room.Transform.Position = roomPlace.Position;
    }

    /// <summary>The camera has to frame the section first.</summary>
    void PlaceSoon() => isPlacingDue = true;

    void FollowSection() => UpdateLetterboxPosition(immediate: false).Forget();

    void SetLetterboxesActive(bool active)
    {
        foreach (var bar in (ReadOnlySpan<RectTransform>)[letterboxTop, letterboxBottom, letterboxLeft, letterboxRight])
            bar.Object.SetActive(active);
    }

    async Task UpdateLetterboxPosition(bool immediate)
    {
        var section = Service.Get<Match3CameraService>().ActiveSectionBounds;
        var timing = boardController!.BoardView.AnimationSettings;
        if (!immediate) await Wait.Seconds(timing.PanToNextSectionDelay, boardController.BoardCancelTokenSource.Token);
        float seconds = immediate ? 0 : timing.PanToNextSectionTime;
        StartLetterboxTween(letterboxTop, new(0, 1 - section.Y / Screen.Height), useAnchorMin: true, seconds);
        StartLetterboxTween(letterboxBottom, new(1, 1 - section.Top / Screen.Height), useAnchorMin: false, seconds);
        StartLetterboxTween(letterboxRight, new(section.Right / Screen.Width, 0), useAnchorMin: true, seconds);
        StartLetterboxTween(letterboxLeft, new(section.X / Screen.Width, 1), useAnchorMin: false, seconds);
    }

    void StartLetterboxTween(RectTransform letterbox, Vector2 targetAnchor, bool useAnchorMin, float seconds)
    {
        if (seconds == 0) Move(targetAnchor);
        else Tween.To(() => useAnchorMin ? letterbox.AnchorMin : letterbox.AnchorMax, Move, targetAnchor, seconds).WithOwner(this);

        void Move(Vector2 anchor)
        {
            if (useAnchorMin) letterbox.AnchorMin = anchor;
            else letterbox.AnchorMax = anchor;
            letterbox.OffsetMin = letterbox.OffsetMax = Vector2.Zero;
        }
    }
}
