using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.UIPanels;
using Veyra.Events;

namespace Veyra.Sound;

/// <summary>Base of the services that turn events into sounds, each for its part of the game.</summary>
[DependsOn(typeof(AudioService))]
public abstract class AudioListenerService : IServiceStandard
{
    /// <summary>Plays at the title, and after a level.</summary>
    protected const string SplashMusic = "Music_Splash";

    public void InitEssentials()
    {
        // The bus takes an equal listener only once, so each cue is heard once, however many services derive from this one.
        EventManager.ListenToAll(PlayCue);
        Audio.PlayMusic(SplashMusic);
        ListenToEvents();
    }

    public void InitFinal() { }

    protected abstract void ListenToEvents();

    /// <summary>Plays a sound at each event of a type, but for bombs that go off while a move is only being tried.</summary>
    protected static void PlayOn<EventType>(string sound) where EventType : struct => EventManager.Listen<EventType>((_, record) =>
    {
        if (record is not IBoosterEvent { EventInvokedByHint: true }) Audio.Play(sound);
    });

    /// <summary>Text-keyed cues have the names of their sounds; one without a sound is for others.</summary>
    static void PlayCue(string eventId, object? sender) => Audio.Play(eventId);
}

/// <summary>Lets the panel on the same object be heard as it comes and goes.</summary>
public sealed class PanelSounds : Component
{
    [Authored] string opens = "Panel_Open";

    protected override void Awake()
    {
        if (GetComponent<UIPanel>() is not { } panel) return;
        panel.OnPanelShown.AddListener(() => Audio.Play(opens));
        panel.OnPanelHidden.AddListener(() => Audio.Play("Panel_Close"));
    }
}
