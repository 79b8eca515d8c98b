namespace Larkspur.Widgets;

public enum UIBackgroundIDs { MainMenu, Characters }
