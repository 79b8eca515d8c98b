using System.Numerics;
using Larkspur.Utilities;

namespace Veyra.Match3;

/// <summary>A gem with its shadow, and two layers of light that show it selected or hinted. Its template's transparency is the most they reach.</summary>
public sealed class TileViewShadowHighlightDisplay : BaseBehaviour
{
    /// <summary>A gem that the player holds comes a little nearer.</summary>
    const float HeldScale = 1.08f, SecondsToPickUp = 0.09f;

    [Authored] SpriteRenderer normalRenderer = null!;
    [Authored] SpriteRenderer shadowRenderer = null!;
    [Authored] SpriteRenderer softHighlightRenderer = null!;
    [Authored] SpriteRenderer highlightRenderer = null!;
    [Authored] SortingGroup sortingGroup = null!;

    /// <summary>Carries all pictures.</summary>
    [Authored] SceneObject body = null!;

    float softHighlightRendererOriginalAlpha, highlightRendererOriginalAlpha;
    int origSortingOrder;
    Tween pickUp;

    public SpriteRenderer NormalRenderer => normalRenderer;

    public SortingGroup SortingGroup => sortingGroup;

    protected override void Awake()
    {
        softHighlightRendererOriginalAlpha = softHighlightRenderer.Color.a;
        highlightRendererOriginalAlpha = highlightRenderer.Color.a;
        shadowRenderer.Object.SetActive(true);
        SetOriginalSortingOrder();
        SetHighlightActive(false);
    }

    protected override void OnDisable()
    {
        SetHighlightActive(false);
        pickUp.Kill();
        body.Transform.LocalScale = Vector3.One;
    }

    /// <summary>Shows whether the player holds the gem.</summary>
    public void SetHeld(bool _isHeld)
    {
        SetHighlightAmount(_isHeld ? 1 : 0);
        pickUp.Kill();
        pickUp = body.Transform.TweenScale(_isHeld ? HeldScale : 1, SecondsToPickUp).WithEase(Ease.OutQuad).WithOwner(this);
    }

    public void UpdateRendererImages(Sprite? _shadow, Sprite? _highlight)
    {
        shadowRenderer.Sprite = _shadow;
        highlightRenderer.Sprite = _highlight;
    }

    public void SetOriginalSortingOrder() => origSortingOrder = sortingGroup.SortingOrder;

    /// <summary>A gem in the light is drawn above its neighbours.</summary>
    public void SetHighlightActive(bool _active)
    {
        highlightRenderer.Object.SetActive(_active);
        softHighlightRenderer.Object.SetActive(_active);
        sortingGroup.SortingOrder = origSortingOrder + (_active ? 1 : 0);
    }

    /// <param name="_amount">From 0, which is off, to 1.</param>
    public void SetHighlightAmount(float _amount)
    {
        SetHighlightActive(_amount > 0);
        softHighlightRenderer.SetAlpha(softHighlightRendererOriginalAlpha * _amount);
        highlightRenderer.SetAlpha(highlightRendererOriginalAlpha * _amount);
    }
}
