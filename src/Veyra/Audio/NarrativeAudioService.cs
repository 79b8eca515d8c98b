using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Narrative;
using Veyra.EnvironmentCustomisation;
using Veyra.Events;

namespace Veyra.Sound;

/// <summary>The sounds outside levels: the story, its rooms and characters, and the player's money.</summary>
public sealed class NarrativeAudioService : AudioListenerService
{
    const string HomeMusic = "Music_Home";

    /// <summary>Seconds.</summary>
    const float AmbienceCheckInterval = 0.5f;

    /// <summary>Each speaker's last emotion, which isn't announced again.</summary>
    readonly Dictionary<string, string> lastEmotions = [];

    /// <summary>The ambience of the last room shown.</summary>
    string ambience = "";

    /// <summary>
    /// Story mode outlasts its scene: the room behind the next screen still loads in it, but mustn't start its own music.
    /// </summary>
    bool isSceneOver;

    protected override void ListenToEvents()
    {
        KeepAmbienceGoing().Forget();
        EventManager.Listen<HubWorld.EnteredHubworld>(() => Audio.PlayMusic(HomeMusic));
        EventManager.Listen<LevelBoardDestroyedEvent>(() => Audio.PlayMusic(SplashMusic));
        EventManager.Listen<EnvironmentLoadedEvent>(OnEnvironmentLoaded);
        EventManager.Listen<EnvironmentUnloadedEvent>((_, room) => Audio.Stop($"AMB_{room.EnvironmentId}"));

        PlayOn<DialogueCharacterFadeInEvent>("UI_TextTick");
        EventManager.Listen<CharacterSpeakEvent>(OnCharacterSpeak);
        EventManager.Listen<NarrativeEvents.RequestNarrative>(() => isSceneOver = false);
        EventManager.Listen<NarrativeEvents.NarrativeSceneExited>(OnSceneExited);
        EventManager.Listen<CourtCaseVerdictEvent>((_, court) => Audio.Play($"POP_CourtCase_{court.Verdict}"));
        EventManager.Listen<JuryMeterChangeCompleteEvent>(() =>
        {
            Audio.Stop("UI_JuryConfidenceMeter_Up");
            Audio.Stop("UI_JuryConfidenceMeter_Down");
        });

        EventManager.Listen<CurrencyReceivedEvent>((_, change) => PlayCurrency(change.CurrencyCode, "Receive"));
        EventManager.Listen<CurrencySpentEvent>((_, change) => PlayCurrency(change.CurrencyCode, "Spend"));
    }

    /// <summary>A room task ends like a scene. Both lead home, so any other music would be heard for a few bars only.</summary>
    void OnSceneExited()
    {
        isSceneOver = true;
        lastEmotions.Clear();
        Audio.PlayMusic(HomeMusic);
    }

    void OnEnvironmentLoaded(object sender, EnvironmentLoadedEvent room)
    {
        if (room is { IsInNarrative: true, IsInCharacterCreation: false } && !isSceneOver) Audio.PlayMusic($"Music_{room.EnvironmentId}");
        ambience = $"AMB_{room.EnvironmentId}";
        if (!Audio.IsPlaying(ambience)) Audio.Play(ambience);
    }

    /// <summary>An ambience lasts a few seconds. It repeats while its room is visible, and stops when a level takes over.</summary>
    async Task KeepAmbienceGoing()
    {
        while (true)
        {
            await Wait.UnscaledSeconds(AmbienceCheckInterval);
            if (Service.TryGet<EnvironmentService>()?.CurrentEnvironmentScene.OrNull() is not { IsActiveAndEnabled: true })
                Audio.Stop(ambience);
            else if (!Audio.IsPlaying(ambience)) Audio.Play(ambience);
        }
    }

    void OnCharacterSpeak(object sender, CharacterSpeakEvent line)
    {
        string sound = $"{line.CharacterName}_{line.Emotion}";
        if (!Audio.Has(sound) || lastEmotions.GetValueOrDefault(line.CharacterName) == line.Emotion) return;
        Audio.Play(sound);
        lastEmotions[line.CharacterName] = line.Emotion;
    }

    static void PlayCurrency(string code, string change)
    {
        string? name = code switch { "CN" => "SoftCurrency", "GM" => "HardCurrency", "ST" => "Star", _ => null };
        if (name != null) Audio.Play($"UI_{name}_{change}");        // spent stars are heard as they fly
    }
}
