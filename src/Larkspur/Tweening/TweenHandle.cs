namespace Larkspur.Tweening;

/// <summary>Names a tween in the table of <see cref="LKTween"/>, for as long as its slot isn't used again.</summary>
public readonly record struct TweenHandle(int Index, int Generation);
