using Larkspur.Events;
using Larkspur.GameFramework;
using Veyra.Core;
using Veyra.Events;
using Veyra.LiveEvents;
using Veyra.Match3;
using Veyra.Server;
using Veyra.Sound;
using static Veyra.Match3.LevelServices;

namespace Veyra.UI;

/// <summary>The settings available during a level: how gems are swapped, sound and haptics.</summary>
public sealed class LevelSettingsCard : Component
{
    [Authored] Toggle swipe = null!, tap = null!, sfx = null!, music = null!, haptics = null!;

    /// <summary>Only on devices with haptics.</summary>
    [Authored] SceneObject hapticsRow = null!;

    /// <summary>Only with debug tools.</summary>
    [Authored] SceneObject debugRow = null!;

    static IAudioService Sound => Service.Get<IAudioService>();

    static HapticsService Haptics => Service.Get<HapticsService>();

    public void UI_ToggleSFX() => Change(Sound.ToggleSFX);

    public void UI_ToggleMusic() => Change(Sound.ToggleMusic);

    public void UI_ToggleHaptics() => Change(Haptics.ToggleHaptics);

    /// <summary>The level's panel saves it when it closes.</summary>
    public void UI_SetTapControlScheme(bool isOn)
    {
        Player.SecondaryData.Match3TapControlScheme = isOn;
        EventManager.Fire(this, new Match3ControlSchemeChangedEvent());
    }

    protected override void OnEnable()
    {
        hapticsRow.SetActive(Haptics.Player is not null);
        debugRow.SetActive(DebugTools.AreAllowed);
        RefreshSettingsIcons();
    }

    void Change(Action toggle)
    {
        toggle();
        RefreshSettingsIcons();
    }

    void RefreshSettingsIcons()
    {
        tap.SetWithoutNotify(Player.SecondaryData.Match3TapControlScheme);
        swipe.SetWithoutNotify(!tap.Value);
        sfx.SetWithoutNotify(Sound.SFXVolume > 0);
        music.SetWithoutNotify(Sound.MusicVolume > 0);
        haptics.SetWithoutNotify(Haptics.HapticsEnabled);
    }
}

/// <summary>For developers: ends the level, or goes to another.</summary>
public sealed class LevelDebugButtons : Component
{
    readonly PressGuard guard = new();

    public void UI_PlayNextLevel() => Jump("Debug Play Next Level", core => core.ProgressToNextLevel());

    public void UI_PlayPreviousLevel() => Jump("Debug Play Previous Level", core => core.ProgressToPrevLevel());

    public void UI_PlayRandomLevel() => Jump("Debug Play Random Level", core => core.Match3Level = Chance.Range(1, Levels.TotalLevels + 1));

    public void UI_PlayEndlessVariant()
    {
        EndlessModeService.ForceEndlessVariant = true;
        guard.Run(LoadAnew);
    }

    public void UI_WinLevel()
    {
        Lessons.CancelFTUE(true, false);
        foreach (var goal in LevelFlow.BoardController?.Goals ?? []) goal.InstantlyCompleteGoal();
    }

    public void UI_LoseLevel()
    {
        Lessons.CancelFTUE(true, false);
        LevelFlow.BoardController?.SetRemainingTurns(0);
        LevelFlow.BoardController?.UpdateBoard();
    }

    void Jump(string reason, Action<UserCoreData> move) => guard.Run(async () =>
    {
        move(Player.CoreData);
        await LevelFlow.SaveAfterResults(() => AsyncCall.TrySaveProgress(() => Player.SaveCoreDataAsync(reason)));
        await LoadAnew();
    });

    static async Task LoadAnew()
    {
        await FSM_Match3.GoHome();
        if (GameFSM.FSM.CurrentState is StateMachine { CurrentState: AsyncState { Name: "MainMenu" } home }) await home.onEnterAsyncTask;
        await GameFSM.FSM.ChangeStateAsync("Match3");
    }
}
