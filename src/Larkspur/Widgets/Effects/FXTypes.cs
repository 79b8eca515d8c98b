namespace Larkspur.Widgets;

public enum FXTypes { None, SmokePuff }
