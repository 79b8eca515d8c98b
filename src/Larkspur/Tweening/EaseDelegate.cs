namespace Larkspur.Tweening;

public delegate float EaseDelegate(float progress);
