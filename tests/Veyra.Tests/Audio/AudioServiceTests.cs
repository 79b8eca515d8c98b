using Larkspur.Events;
using Larkspur.Narrative;
using Veyra.Core;
using Veyra.Events;
using Veyra.Sound;

namespace Veyra.Tests.Sound;

public sealed class AudioServiceTests : GameTest
{
    readonly List<string> heard = [];
    readonly AudioService audio = new();

    public AudioServiceTests()
    {
        var loading = audio.InitEssentials();
        StepUntil(() => loading.IsCompleted);
        new Match3AudioService().InitEssentials();
        new NarrativeAudioService().InitEssentials();
        Audio.Played += heard.Add;
    }

    [Fact]
    public void Each_game_event_plays_its_sound()
    {
        (string Sound, Action Fire)[] cases =
        [
            ("TileSwap", () => Fire(new TileShiftPositionEvent())),
            ("Match1", () => Fire(new TileMatchEvent { CurrentMatchStreak = 1 })),
            ("Match4", () => Fire(new TileMatchEvent { CurrentMatchStreak = 4 })),
            ("Match5", () => Fire(new TileMatchEvent { CurrentMatchStreak = 12 })),
            ("Combo5", () => Fire(new Match3CalloutShownEvent { IntensityLevel = 7 })),
            ("TurnBomb_LastTickOnCountdown",
                () => Fire(new Au_Match3TileBaseEvent(Au_TileTypes.TurnBomb, Au_TileAction.LastTickOnCountdown))),
            ("MakeupCase_Turn", () => Fire(new Au_Match3TileBaseEvent(Au_TileTypes.MakeupCase, Au_TileAction.Turn))),
            ("RocketFired", () => Fire(new RocketFiredEvent())),
            ("", () => Fire(new RocketFiredEvent { EventInvokedByHint = true })),
            ("DoubleRainbowBombFired", () => Fire(new DoubleRainbowBombFiredEvent())),
            ("SFX_StaplerAssign", () => Fire(new M3_Play_BoosterBoardTapEvent { BoosterType = BoosterType.Stapler })),
            ("SFX_WildCardApplied", () => Fire(new M3_Play_BoosterAppliedEvent { BoosterType = BoosterType.Wildcard })),
            ("EORWin", () => Fire(new EORStartedEvent())),
            ("Cash_Tick", () => Fire(new EORCashTickEvent())),
            ("StarSpendFlyout_2", () => Fire(new StarSpendFlyoutEvent { StarPFXCount = 2 })),
            ("UI_HardCurrency_Spend", () => Fire(new CurrencySpentEvent { CurrencyCode = "GM", Amount = 5 })),
            ("UI_Star_Receive", () => Fire(new CurrencyReceivedEvent { CurrencyCode = "ST", Amount = 1 })),
            ("", () => Fire(new CurrencySpentEvent { CurrencyCode = "ST", Amount = 1 })),
            ("Ruby_Happy", () => Fire(new CharacterSpeakEvent { CharacterName = "Ruby", Emotion = "Happy" })),
            ("", () => Fire(new CharacterSpeakEvent { CharacterName = "Ruby", Emotion = "Happy" })),
            ("Ruby_Sad", () => Fire(new CharacterSpeakEvent { CharacterName = "Ruby", Emotion = "Sad" })),
        ];
        foreach (var (sound, fire) in cases) Assert.Equal((sound, sound), (sound, Hear(fire)));
    }

    /// <summary>Cues that code fires by name, on the board and on the screens above it.</summary>
    [Theory]
    [InlineData("TileDrag TileHint BoardShuffle ConveyorBeltMove LockDestroyedEvent EvidenceCollected "
        + "StandardColourGoalCollected AssistTileDestroyed AssistGoalCollected")]
    [InlineData("GravitySwapGoalCollected CollectionBasketTileInitialised CollectionBasketTileDestroyed "
        + "SpiralBombDamageTileEvent WildCardPaintEvent EndWildCardPaintEvent")]
    [InlineData("BombCreated HomingBombCreated LargeBombCreated RainbowBombCreated HorizontalRowBombCreated "
        + "VerticalRowBombCreated RocketRunning BombSlamDown HomingBombInitialExplosion")]
    [InlineData("CurrencyFlyOut ReputationRankUp NarrativeTaskEntered Au_Popup_PurchaseSuccessful PiggyBankAnimation "
        + "HeartBreakAnimationEvent FTUEBox DialogueBox PhoneMessageReceived")]
    public void Each_sound_cue_fired_by_name_plays_once(string cues)
    {
        foreach (string cue in cues.Split(' ')) Assert.Equal(cue, Hear(() => EventManager.Fire(cue, null)));
    }

    [Fact]
    public void The_music_matches_where_the_player_is()
    {
        Assert.Equal("Music_Splash", Audio.Music);
        Fire(new LevelBoardCreatedEvent());
        Assert.Equal("Music_Level", Audio.Music);
        Fire(new LevelBoardDestroyedEvent());
        Assert.Equal("Music_Splash", Audio.Music);
        Fire(new HubWorld.EnteredHubworld());
        Assert.Equal("Music_Home", Audio.Music);
        Fire(new EnvironmentLoadedEvent { EnvironmentId = "PF_Env_Court" });
        Assert.Equal("Music_Home", Audio.Music);
        Fire(new EnvironmentLoadedEvent { EnvironmentId = "PF_Env_Court", IsInNarrative = true });
        Assert.Equal("Music_Court", Audio.Music);
        Fire(new NarrativeEvents.NarrativeSceneExited());
        Fire(new EnvironmentLoadedEvent { EnvironmentId = "PF_Env_Home_1", IsInNarrative = true });     // behind the cover on the way out
        Assert.Equal("Music_Home", Audio.Music);
        Fire(new NarrativeEvents.RequestNarrative());
        Fire(new EnvironmentLoadedEvent { EnvironmentId = "PF_Env_Home_1", IsInNarrative = true });
        Assert.Equal("Music_Story", Audio.Music);
    }

    [Fact]
    public void Unmuting_restores_the_volume_and_the_device_remembers_it()
    {
        Preferences.SetFloat("_MusicVolume", 0.4f);
        audio.ToggleMusic();
        Assert.Equal((0, 0, 1), (audio.MusicVolume, Audio.GetVolume(SoundCategory.Music), audio.SFXVolume));
        audio.ToggleMusic();
        Assert.Equal((0.4f, 0.4f), (audio.MusicVolume, Audio.GetVolume(SoundCategory.Music)));

        Preferences.SetFloat("_SFXVolume", 0);
        var later = new AudioService();
        var loading = later.InitEssentials();
        StepUntil(() => loading.IsCompleted);
        Assert.Equal(0, Audio.GetVolume(SoundCategory.Effects));
        later.ToggleSFX();
        Assert.Equal((1, 1), (later.SFXVolume, Audio.GetVolume(SoundCategory.Effects)));
    }

    [Fact]
    public void Match_streaks_vibrate_more_strongly_if_supported_and_switched_on()
    {
        var haptics = new HapticsService();
        haptics.InitEssentials();
        Assert.False(haptics.HapticsEnabled);
        Fire(new TileMatchEvent { CurrentMatchStreak = 1 });

        var felt = new List<(HapticPattern, float)>();
        haptics.Player = (pattern, strength) => felt.Add((pattern, strength));
        Fire(new TileMatchEvent { CurrentMatchStreak = 1 });
        Fire(new TileMatchEvent { CurrentMatchStreak = 9 });
        haptics.ToggleHaptics();
        Fire(new RocketFiredEvent());
        haptics.ToggleHaptics();
        Fire(new RainbowBombFiredEvent());
        Assert.Equal([(HapticPattern.Emphasis, 0.44f), (HapticPattern.Emphasis, 1), (HapticPattern.Success, 1)], felt);
    }

    void Fire<T>(T record) where T : struct => EventManager.Fire(this, record);

    /// <summary>The sounds of an action, a second after the previous one.</summary>
    string Hear(Action happens)
    {
        Step(seconds: 1);
        heard.Clear();
        happens();
        return string.Join(" ", heard);
    }
}
