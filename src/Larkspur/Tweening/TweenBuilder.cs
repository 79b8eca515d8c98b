namespace Larkspur.Tweening;

public readonly record struct TweenBuilder(TweenHandle Handle);
