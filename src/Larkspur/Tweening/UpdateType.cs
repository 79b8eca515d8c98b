namespace Larkspur.Tweening;

/// <summary>Who steps a tween: the frame, or its owner.</summary>
public enum UpdateType { Standard, Manual }
