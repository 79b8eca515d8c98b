using System.Numerics;
using Engine;

namespace Larkspur.Utilities;

/// <summary>Positions within scroll views and sliders.</summary>
public static class UIExtensions
{
    /// <summary>Scrolls an element to the centre; by default, without leaving a gap at an edge.</summary>
    public static void CenterScrollElement(this ScrollView _scrollRect, RectTransform _element, bool _respectViewportArea = true)
    {
        var viewport = _scrollRect.Viewport ?? _scrollRect.Object.Rect!;
        var content = _scrollRect.Content;
        var place = viewport.InverseTransformPoint(_element.Position);
        content.LocalPosition -= new Vector3(_scrollRect.Horizontal ? place.X : 0, _scrollRect.Vertical ? place.Y : 0, place.Z);
        if (!_respectViewportArea) return;

        var view = viewport.Rect;
        var area = content.Rect.Transform(content.LocalToWorld * Inverse(viewport.LocalToWorld));
        float across = _scrollRect.Horizontal ? Excess(area.Left, area.Right, view.Left, view.Right) : 0;
        float up = _scrollRect.Vertical ? Excess(area.Bottom, area.Top, view.Bottom, view.Top) : 0;
        content.LocalPosition -= new Vector3(across, up, 0);
    }

    /// <summary>
    /// Where a slider's fill ends at a given progress, in world space or in an object's local space. Infinitely far away if the
    /// slider has no fill.
    /// </summary>
    public static Vector3 GetPositionForProgress(this Slider _slider, float _progress, Transform? _toLocal = null)
    {
        if (_slider.Fill?.Parent is not RectTransform track) return new(float.NegativeInfinity);
        var area = track.Rect;
        var point = _slider.Direction switch
        {
            SliderDirection.RightToLeft => new Vector2(area.Right - area.Width * _progress, area.Center.Y),
            SliderDirection.BottomToTop => new Vector2(area.Center.X, area.Bottom + area.Height * _progress),
            SliderDirection.TopToBottom => new Vector2(area.Center.X, area.Top - area.Height * _progress),
            _ => new Vector2(area.Left + area.Width * _progress, area.Center.Y),
        };
        var world = track.TransformPoint(new(point, 0));
        return _toLocal is null ? world : _toLocal.InverseTransformPoint(world);
    }

    /// <summary>
    /// How far content is from where it belongs: in the centre if it is smaller than its view, or else without a gap at either end.
    /// </summary>
    static float Excess(float from, float to, float viewFrom, float viewTo)
    {
        if (to - from < viewTo - viewFrom) return (from + to - viewFrom - viewTo) / 2;
        return to < viewTo ? to - viewTo : from > viewFrom ? from - viewFrom : 0;
    }

    static Matrix4x4 Inverse(Matrix4x4 matrix) => Matrix4x4.Invert(matrix, out var inverse) ? inverse : Matrix4x4.Identity;
}

public static class ImageExtensions
{
    public static void SetAlpha(this Image _image, float _a) => _image.Color = _image.Color.WithAlpha(_a);
}

public static class RichTextExtensions
{
    /// <summary>Makes the label's rectangle fit its text from now on.</summary>
    public static void SetupAutoResizeContainerSafe(this Label _label)
    {
        var fitter = _label.GetComponent<ContentSizeFitter>() ?? _label.Object.AddComponent<ContentSizeFitter>();
        fitter.Horizontal = fitter.Vertical = SizeFit.Preferred;
    }
}

public static class SpriteRendererExtensions
{
    public static void SetAlpha(this SpriteRenderer _sprite, float _a) => _sprite.Color = _sprite.Color.WithAlpha(_a);
}

/// <summary>
/// Waits for an animator, checking it immediately and then once a frame. The tasks also complete, without an error, if the animator
/// is destroyed or disabled, or if the wait is cancelled.
/// </summary>
public static class AnimatorExtensions
{
    /// <summary>Completes when the current state, or the expected one, has finished playing.</summary>
    public static Task WaitAnimationCompleteAsync(this Animator _animator, int? _expectedStateHash = null,
        CancellationToken _cancellationToken = default) =>
        WaitFor(_animator, state => (_expectedStateHash is null || state.NameHash == _expectedStateHash) && state.NormalisedTime >= 1,
            _cancellationToken);

    public static Task WaitForStateAsync(this Animator _animator, int _waitStateHash, CancellationToken _cancellationToken = default) =>
        WaitFor(_animator, state => state.NameHash == _waitStateHash, _cancellationToken);

    static async Task WaitFor(Animator animator, Func<AnimatorStateInfo, bool> isReached, CancellationToken cancellation)
    {
        while (!cancellation.IsCancellationRequested
            && animator != null && animator.IsActiveAndEnabled && !isReached(animator.CurrentState))
            await Wait.NextFrame();
    }
}
