namespace Larkspur.Widgets;

public enum UIAudioTriggerTypes { In, Out, Tick, Off, Purchase, Start, Custom, NotSure }
