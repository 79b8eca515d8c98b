using Engine;

namespace Larkspur.Widgets;

/// <summary>Plays a control's sound; called by presses and other events in layouts.</summary>
public sealed class LarkspurAudioUITrigger : Component
{
    public bool ignore;
    public UIAudioTriggerTypes type;
    public string customString = "";

    /// <summary>Whether the control is disabled, and sounds like it.</summary>
    [NotAuthored] public bool disabled;

    public void PlayAudio()
    {
        if (ignore) return;
        string? name = disabled ? "UI_Off" : type switch
        {
            UIAudioTriggerTypes.NotSure => null,
            >= UIAudioTriggerTypes.In and < UIAudioTriggerTypes.NotSure => $"UI_{type}",
            _ => throw new InvalidOperationException("Unhandled audio type!"),
        };
        if (name != null) Audio.Play(name);
    }

    public void StopAudio(string name)
    {
        if (!ignore) Audio.Stop(name);
    }

    public void OnSetButtonInteractable(bool interactable) => disabled = !interactable;
}

public enum UIAudioTriggerTypes { In, Out, Tick, Off, Purchase, Start, Custom, NotSure }
