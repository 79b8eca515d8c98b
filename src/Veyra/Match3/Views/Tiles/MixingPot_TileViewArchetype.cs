using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Utilities;
using Veyra.Events;

namespace Veyra.Match3;

/// <summary>A pot with a gauge in its colour. What it paints, it sends its colour to.</summary>
public sealed class MixingPot_TileViewArchetype : Template_TileViewArchetype<MixingPot_Tile, MixingPot_TileViewData>
{
    /// <summary>With so many mixes the gauge is full; the next one empties the pot.</summary>
    const float FullMixCount = 2;

    static readonly int FilledPropId = Animator.Hash("Filled");

    /// <summary>Of the gauge, and of what the pot holds.</summary>
    [Authored] Color red, green, blue, yellow, pink, purple, orange, wildcard;

    readonly InkedSprites inked = new();

    protected override void OnTileCreated(MixingPot_Tile _tile, MixingPot_TileViewData _tileView, BoardController _boardController)
    {
        base.OnTileCreated(_tile, _tileView, _boardController);
        if (_tileView.SceneObject is not { } shown) return;
        _tileView.Animator = shown.GetComponentInChildren<Animator>();
        _tileView.MixingPotRenderer = shown.GetComponentInChildren<MixingPotSpriteRenderer>();
        var colour = _tile.SpawnColour.Choose<Color?>(red, green, blue, yellow, pink, purple, orange, wildcard)
            ?? throw new InvalidOperationException($"Invalid tile colour: {_tile.SpawnColour}");
        if (_tileView.MixingPotRenderer is not { } gauge) return;
        gauge.SetFillBarColour(colour);
        if (gauge.GetComponentInChildren<SpriteRenderer>() is { Sprite: { } pot } picture) picture.Sprite = inked.Get(pot, [colour], 0);
    }

    protected override void OnUnloaded() => inked.Drop();

    protected override void OnTileUpdate(MixingPot_Tile _tile, MixingPot_TileViewData _tileView, BoardController _boardController)
    {
        base.OnTileUpdate(_tile, _tileView, _boardController);
        if (_tileView.MixingPotRenderer != null) _tileView.MixingPotRenderer.SetFillAmount(Math.Clamp(_tile.MixCount / FullMixCount, 0, 1));
    }

    protected override Task RunTileAnimation(TileAnimationEvent _event, MixingPot_Tile _tile, MixingPot_TileViewData _tileView,
        BoardController _boardController, CancellationToken _cancel)
    {
        if (_event.Type == AnimationType.MixingPotFilled && _tileView.Animator is { IsDestroyed: false } animator)
        {
            animator.SetTrigger(FilledPropId);
            return Task.CompletedTask;
        }
        if (_event is { Type: AnimationType.TileReplace, Target: { } target } && BoardUI is { } board
            && Service.Get<Match3Service>().BoardController is not null)
        {
            EventManager.Fire(this, new TileReplacedEvent());
            return Service.Get<Match3EffectsService>().SpawnFlyoutIcon(board.ViewLibrary.GetColourTileIcon(_tile.SpawnColour),
                Flat(board.BoardToLocalPosition(_tile.Position)), Flat(board.BoardToLocalPosition(target.Position)), _cancel);
        }
        return base.RunTileAnimation(_event, _tile, _tileView, _boardController, _cancel);
    }
}

/// <summary>The gauge on a mixing pot: a bar that slides in from the left.</summary>
public sealed class MixingPotSpriteRenderer : BaseBehaviour
{
    /// <summary>An empty pot still shows its colour.</summary>
    const float LeastFill = 0.3f;

    const float LeastChange = 0.1f, SlideTime = 0.5f;

    [Authored] SpriteRenderer? fillBar;

    /// <summary>Where an empty bar would stand; a full one stands at 0.</summary>
    [Authored] float fillBarEmptyXPos = -1.3f;

    float previousFillAmount = float.MaxValue;
    Tween barTween;

    SpriteRenderer FillBar => fillBar.OrNull() ?? throw new InvalidOperationException($"fillBar not set on {Object.Name}");

    public void SetFillBarColour(Color _colour) => FillBar.Color = _colour;

    /// <param name="_amount">From 0 to 1. Small changes are ignored, so that this may be called in every frame.</param>
    public void SetFillAmount(float _amount)
    {
        _amount = Math.Clamp(_amount, LeastFill, 1);
        if (MathF.Abs(_amount - previousFillAmount) < LeastChange) return;
        var bar = FillBar.Transform;
        barTween.Kill();
        previousFillAmount = _amount;
        barTween = bar.TweenLocalPosition(bar.LocalPosition with { X = float.Lerp(fillBarEmptyXPos, 0, _amount) }, SlideTime);
    }
}

public class MixingPot_TileViewData : Animator_TileViewData
{
    public MixingPotSpriteRenderer? MixingPotRenderer;
}
