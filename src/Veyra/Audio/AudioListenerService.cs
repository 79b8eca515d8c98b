using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.UIPanels;
using Veyra.Events;

namespace Veyra.Sound;

/// <summary>Base class of the services that turn events into sounds, each for its part of the game.</summary>
[DependsOn(typeof(AudioService))]
public abstract class AudioListenerService : IServiceStandard
{
    /// <summary>Plays on the title screen and after a level.</summary>
    protected const string SplashMusic = "Music_Splash";

    public void InitEssentials()
    {
        // The event bus ignores duplicate listeners, so each cue plays once, however many services derive from this class.
        EventManager.ListenToAll(PlayCue);
        Audio.PlayMusic(SplashMusic);
        ListenToEvents();
    }

    public void InitFinal() { }

    protected abstract void ListenToEvents();

    /// <summary>Plays a sound on every event of a type, except for bombs that go off while a move is only simulated.</summary>
    protected static void PlayOn<EventType>(string sound) where EventType : struct => EventManager.Listen<EventType>((_, record) =>
    {
        if (record is not IBoosterEvent { EventInvokedByHint: true }) Audio.Play(sound);
    });

    /// <summary>Text-keyed events are named after their sounds; those without a sound are for others.</summary>
    static void PlayCue(string eventId, object? sender) => Audio.Play(eventId);
}

/// <summary>Plays a sound when the panel on the same object opens or closes.</summary>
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
