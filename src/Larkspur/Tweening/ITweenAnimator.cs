namespace Larkspur.Tweening;

public interface ITweenAnimator
{
    bool IsAnimating { get; }
}
