using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Utilities;
using Veyra.Events;

namespace Veyra.Match3;

/// <summary>A pot with a gauge in its colour. It sends an icon in that colour to each gem that it paints.</summary>
public sealed class MixingPot_TileViewArchetype : Template_TileViewArchetype<MixingPot_Tile, MixingPot_TileViewData>
{
    /// <summary>How many mixes fill the gauge. The next one empties the pot.</summary>
    const float FullMixCount = 2;

    static readonly int FilledPropId = Animator.Hash("Filled");

    /// <summary>The colour of the gauge, and of the pot's contents.</summary>
    [Authored] Color red, green, blue, yellow, pink, purple, orange, wildcard;

    readonly InkedSprites inked = new();

    protected override void OnTileCreated(MixingPot_Tile tile, MixingPot_TileViewData tileView, BoardController boardController)
    {
        base.OnTileCreated(tile, tileView, boardController);
        if (tileView.SceneObject is not { } shown) return;
        tileView.Animator = shown.GetComponentInChildren<Animator>();
        tileView.MixingPotRenderer = shown.GetComponentInChildren<MixingPotSpriteRenderer>();
        var colour = tile.SpawnColour.Choose<Color?>(red, green, blue, yellow, pink, purple, orange, wildcard)
            ?? throw new InvalidOperationException($"Invalid tile colour: {tile.SpawnColour}");
        if (tileView.MixingPotRenderer is not { } gauge) return;
        gauge.SetFillBarColour(colour);
        if (gauge.GetComponentInChildren<SpriteRenderer>() is { Sprite: { } pot } picture) picture.Sprite = inked.Get(pot, [colour], 0);
    }

    protected override void OnUnloaded() => inked.Drop();

    protected override void OnTileUpdate(MixingPot_Tile tile, MixingPot_TileViewData tileView, BoardController boardController)
    {
        base.OnTileUpdate(tile, tileView, boardController);
        if (tileView.MixingPotRenderer != null) tileView.MixingPotRenderer.SetFillAmount(Math.Clamp(tile.MixCount / FullMixCount, 0, 1));
    }

    protected override Task RunTileAnimation(TileAnimationEvent e, MixingPot_Tile tile, MixingPot_TileViewData tileView,
        BoardController boardController, CancellationToken cancel)
    {
        if (e.Type == AnimationType.MixingPotFilled && tileView.Animator is { IsDestroyed: false } animator)
        {
            animator.SetTrigger(FilledPropId);
            return Task.CompletedTask;
        }
        if (e is { Type: AnimationType.TileReplace, Target: { } target } && BoardUI is { } board
            && Service.Get<Match3Service>().BoardController is not null)
        {
            EventManager.Fire(this, new TileReplacedEvent());
            return Service.Get<Match3EffectsService>().SpawnFlyoutIcon(board.ViewLibrary.GetColourTileIcon(tile.SpawnColour),
                Flat(board.BoardToLocalPosition(tile.Position)), Flat(board.BoardToLocalPosition(target.Position)), cancel);
        }
        return base.RunTileAnimation(e, tile, tileView, boardController, cancel);
    }
}

/// <summary>The gauge on a mixing pot: a bar that slides in from the left.</summary>
public sealed class MixingPotSpriteRenderer : BaseBehaviour
{
    /// <summary>An empty pot still shows its colour.</summary>
    const float LeastFill = 0.3f;

    const float LeastChange = 0.1f, SlideTime = 0.5f;

    [Authored] SpriteRenderer? fillBar;

    /// <summary>Where an empty bar is; a full one is at 0.</summary>
    [Authored] float fillBarEmptyXPos = -1.3f;

    float previousFillAmount = float.MaxValue;
    Tween barTween;

    SpriteRenderer FillBar => fillBar.OrNull() ?? throw new InvalidOperationException($"fillBar not set on {Object.Name}");

    public void SetFillBarColour(Color colour) => FillBar.Color = colour;

    /// <param name="amount">From 0 to 1. Small changes are ignored, so this may be called every frame.</param>
    public void SetFillAmount(float amount)
    {
        amount = Math.Clamp(amount, LeastFill, 1);
        if (MathF.Abs(amount - previousFillAmount) < LeastChange) return;
        var bar = FillBar.Transform;
        barTween.Kill();
        previousFillAmount = amount;
        barTween = bar.TweenLocalPosition(bar.LocalPosition with { X = float.Lerp(fillBarEmptyXPos, 0, amount) }, SlideTime);
    }
}

public class MixingPot_TileViewData : Animator_TileViewData
{
    public MixingPotSpriteRenderer? MixingPotRenderer;
}
