using System.Numerics;
using Larkspur.GameFramework;
using Larkspur.Localisation;
using Larkspur.Tweening;
using Veyra.EnvironmentCustomisation;
using Veyra.Server;
using Veyra.TaskSystem;

namespace Veyra.UI;

/// <summary>The pin at one place of a room: locked, next to be furnished, or open for another choice.</summary>
public sealed class UI_EnvironmentDecorationNode : Component
{
    const float PopSeconds = 0.25f, HopEvery = 2, HopSeconds = 0.45f, HopHeight = 26;

    [Authored] Button button = null!;
    [Authored] RectTransform scaleTransform = null!;
    [Authored] SceneObject unlockedLook = null!, lockedLook = null!, nextLook = null!;
    [Authored] Image[] icons = [];

    /// <summary>Sways on a locked place that is still far off.</summary>
    [Authored] TweenAnimator lockedTweenAnimator = null!;
    [Authored] UI_PF_PopupLocked lockedPopup = null!;

    PNL_EnvironmentDecorations panel = null!;
    TaskNode task = null!;
    Tween scaling, shaking;

    [NotAuthored] public RoomPlace Place { get; private set; } = null!;

    public bool IsShown { get; private set; }

    /// <summary>Whether its task is done.</summary>
    public bool IsUnlocked => task.CheckIfHasBeenCompleted();

    public bool UnlockedInNextAvailableTask => DecorationTasks.Open == task;

    public bool IsUnlockedNext => DecorationTasks.Coming == task;

    public Button Button => button;

    public void Set(PNL_EnvironmentDecorations panel, RoomPlace place, TaskNode task)
    {
        (this.panel, Place, this.task) = (panel, place, task);
        Object.Name = $"Pin - {place.place}";
        Object.Rect!.AnchoredPosition = place.PinPosition * Sprite.UsualPixelsPerUnit;
        foreach (var icon in icons) icon.Sprite = Service.Get<UIIconService>().GetFurnitureCategoryIcon(place.icon);
    }

    /// <param name="delay">Seconds before it pops up, if it isn't there already.</param>
    public void Show(float delay)
    {
        bool isNext = UnlockedInNextAvailableTask, isUnlocked = IsUnlocked;
        nextLook.SetActive(isNext);
        unlockedLook.SetActive(isUnlocked);
        lockedLook.SetActive(!isNext && !isUnlocked);
        button.Picture = (isNext ? nextLook : isUnlocked ? unlockedLook : lockedLook).GetComponent<Image>();
        lockedTweenAnimator.Stop();
        lockedTweenAnimator.Reset();
        if (lockedLook.ActiveSelf && !IsUnlockedNext) lockedTweenAnimator.Play();
        if (isNext) Transform.SetAsLastSibling();
        if (IsShown) return;
        IsShown = button.Interactable = true;
        scaling.Kill();
        scaleTransform.LocalScale = Vector3.Zero;
        Object.SetActive(true);
        scaling = scaleTransform.TweenScale(1, PopSeconds).WithEase(Ease.OutBack).WithDelay(delay);
    }

    public void Hide(bool immediate = false)
    {
        IsShown = button.Interactable = false;
        ClosePopup();
        scaling.Kill();
        if (immediate || !Object.ActiveInHierarchy) Object.SetActive(false);
        else scaling = scaleTransform.TweenScale(0, PopSeconds / 2).OnComplete(() => Object.SetActive(false));
    }

    public void UI_DecorationNodeClicked()
    {
        bool isLocked = lockedLook.ActiveSelf;
        if (isLocked) ExplainLock();
        panel.OnDecorationNodeSelected(this, !isLocked, !isLocked && UnlockedInNextAvailableTask);
    }

    protected override void Update()
    {
        if (lockedPopup.Object.ActiveSelf && Input.WasPointerPressed()) ClosePopup();
        if (!nextLook.ActiveSelf) return;
        float share = Math.Min((float)(Clock.UnscaledTime % HopEvery) / HopSeconds, 1);
        nextLook.Rect!.Pivot = new(0.5f, -4 * share * (1 - share) * HopHeight / nextLook.Rect.Size.Y);
    }

    void ClosePopup() => lockedPopup.Object.SetActive(false);

    void ExplainLock()
    {
        Transform.SetAsLastSibling();
        shaking.Complete();
        shaking = scaleTransform.PunchRotation(14, 0.45f);
        Audio.Play("UI_Off");
        lockedPopup.Explain(Place.Name, task);
    }
}

/// <summary>Covers the room, below its pins. Clicking a piece of furniture clicks its pin; dragging the room doesn't.</summary>
public sealed class PinBoard : Component, IPointerClickHandler, IDragHandler
{
    public void OnPointerClick(PointerEvent pointer)
    {
        if (pointer.IsDragging) return;
        var point = pointer.PositionIn(Object.Rect!) / Sprite.UsualPixelsPerUnit;
        // Walls and floors are behind every stray click, so they respond only while they glow.
        var hit = GetComponentsInChildren<UI_EnvironmentDecorationNode>()
            .Where(pin => pin.IsShown && pin.Place.Bounds.Contains(point) && (!pin.Place.IsSurface || pin.UnlockedInNextAvailableTask));
        hit.MinBy(pin => pin.Place.size.X * pin.Place.size.Y)?.Button.Click();
    }

    // The room moves itself. Accepting the drag here keeps it from ending as a click on the pin where it started.

    public void OnDragBegin(PointerEvent pointer) { }

    public void OnDrag(PointerEvent pointer) { }

    public void OnDragEnd(PointerEvent pointer) { }
}

/// <summary>Says why a place or a task is locked.</summary>
public sealed class UI_PF_PopupLocked : Component
{
    const int ReputationToGo = -186951322, ThisFirst = 601185802;

    [Authored] UILocLabelBase titleLocText = null!, bottomLocText = null!;

    /// <summary>The part that may move sideways while the tail stays in place.</summary>
    [Authored] RectTransform? body = null;

    /// <summary>Appears, and says what a decoration task is waiting for.</summary>
    public void Explain(LocID title, TaskNode task)
    {
        Object.SetActive(true);
        SetTitleText(title);
        if (DecorationTasks.IsWithinRank(task)) SetCompleteTasksText(task.roomID);
        else SetRankText(task.CurrencyCost);
        KeepOnScreen();
    }

    public void SetTitleText(LocID title) => titleLocText.Set(title);

    public void SetRankText(int rank) =>
        bottomLocText.Set(
            ReputationToGo, [$"{DecorationTasks.Ranks.GetReputationFromRank(rank) - ServerService.User.CoreData.Reputation}"]);

    /// <summary>Names what has to be furnished before that room's next place.</summary>
    public void SetCompleteTasksText(int roomId) => bottomLocText.Set(ThisFirst, [DecorationTasks.FindWhatComesFirst(roomId)]);

    void KeepOnScreen()
    {
        if (body is null || Camera.Main is not { } camera) return;
        body.AnchoredPosition = body.AnchoredPosition with { X = 0 };
        Rectangle view = camera.WorldBounds.Inflate(-0.1f), own = body.Rect.Transform(body.LocalToWorld);
        body.Position += new Vector3(MathF.Max(view.Left - own.Left, 0) + MathF.Min(view.Right - own.Right, 0), 0, 0);
    }
}
