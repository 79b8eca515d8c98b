using System.Globalization;
using Larkspur.Localisation;
using Larkspur.UIPanels;
using Veyra.Core;
using static Veyra.Match3.LevelServices;

namespace Veyra.UI;

/// <summary>A booster to take into the level. The booster service keeps the selection.</summary>
public sealed class PreGameBoosterButton : Component
{
    const float FadedOpacity = 0.3f;

    [Authored] BoosterType boosterType;

    /// <summary>The booster is locked until the level of this lesson, and free in that level.</summary>
    [Authored] FTUESectionId enableAfterFTUE = FTUESectionId.Match3_Boosters;

    [Authored] CanvasGroup group = null!;
    [Authored] Image slot = null!, icon = null!;
    [Authored] Sprite plainSlot = null!, chosenSlot = null!;
    [Authored] SceneObject selected = null!, empty = null!, unlimited = null!, locked = null!, freeTag = null!, countBadge = null!;
    [Authored] Label count = null!, timeLeft = null!;
    [Authored] UILocLabelBase lockedLevel = null!;
    [Authored] Tooltip tooltip = null!;

    readonly PressGuard guard = new();

    /// <summary>When to update the time shown, on the unscaled clock.</summary>
    double nextTick;

    /// <summary>Left out because the level's lesson is about something else.</summary>
    bool isLeftOut;

    int? LessonLevel => Lessons.GetPreGameFTUELevelIndex(enableAfterFTUE);

    bool IsFree => LessonLevel == StoryLevel;

    int Owned => BoosterService.GetTotalOwnedBooster(boosterType);

    public void Bind()
    {
        bool isFree = IsFree;
        if (isFree && !BoosterService.SingleBoosterIsLoaded(boosterType)) BoosterService.ToggleLoadedBooster(boosterType);

        // Players who already have one may use it before its lesson.
        bool hasTimer = BoosterService.HasTimedBoosterApplied(boosterType), isEarly = StoryLevel < LessonLevel;
        bool isUsable = isFree || !BoosterService.LevelLessonPending && (!isEarly || Owned > 0 || hasTimer);
        isLeftOut = !isUsable && !isEarly;
        bool isLocked = !isUsable && isEarly, isTimed = isUsable && hasTimer && !isFree, isCounted = isUsable && !isFree && !isTimed;
        bool isChosen = isUsable && BoosterService.SingleBoosterIsLoaded(boosterType);

        icon.Sprite = BoosterService.GetBoosterIcon(boosterType);
        icon.Color = Color.White.WithAlpha(isLocked ? FadedOpacity : 1);
        slot.Sprite = isChosen || isTimed ? chosenSlot : plainSlot;
        group.Alpha = isLeftOut ? FadedOpacity : 1;
        freeTag.SetActive(isFree);
        locked.SetActive(isLocked);
        unlimited.SetActive(isTimed);
        selected.SetActive(isChosen && !isTimed);
        countBadge.SetActive(isCounted && Owned > 0);
        empty.SetActive(isCounted && Owned == 0);
        count.Text = Owned.ToString(CultureInfo.InvariantCulture);
        lockedLevel.SetSubstituteStrings($"{LessonLevel}");
        if (isTimed) UpdateUnlimitedBoosterTimeText();
    }

    public void UI_Pressed() => guard.Run(BoosterButtonPressed);

    protected override void Update()
    {
        if (unlimited.ActiveSelf && Clock.UnscaledTime >= nextTick) Bind();
    }

    async Task BoosterButtonPressed()
    {
        if (IsFree) return;
        if (isLeftOut) Explain("PreGame_BoosterLeftOut");
        else if (unlimited.ActiveSelf) Explain("PreGame_BoosterTimed");
        else if (locked.ActiveSelf) Explain("PreGame_BoosterLocked");
        else if (Owned > 0 || await PNL_Popup_BoosterBuy.Instance.SetBoosterItem(boosterType, 1).Ask() == UIPanel.PopupResult_Confirm)
        {
            BoosterService.ToggleLoadedBooster(boosterType);
            Bind();
        }
    }

    void Explain(LocID text)
    {
        tooltip.GetComponentInChildren<UILocLabelBase>(includeInactive: true)!.Set(text, [$"{LessonLevel}"]);
        tooltip.Show(Object.Rect);
    }

    void UpdateUnlimitedBoosterTimeText()
    {
        timeLeft.Text = TimeText.Hours(BoosterService.GetTimedBoosterItemTimeLeft(boosterType));
        nextTick = Clock.UnscaledTime + 1;
    }
}
