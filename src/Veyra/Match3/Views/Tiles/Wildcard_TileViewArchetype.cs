using Larkspur.GameFramework;

namespace Veyra.Match3;

/// <summary>A gem of all colours. It takes on its colour at a moment of its animation.</summary>
/// <remarks>The template's first picture and its mask always show the same.</remarks>
public sealed class Wildcard_TileViewArchetype : Template_TileViewArchetype<StandardColour_Tile, SceneObject_TileViewData>
{
    /// <summary>How long the new colour is seen before the gem matches, in seconds.</summary>
    const float ColourShownTime = 0.3f;

    static readonly int prop_ChangedColour = Animator.Hash("changedColour"), state_ChangeIdle = Animator.Hash("ChangeIdle");

    [Authored] Sprite? redSprite, greenSprite, blueSprite, yellowSprite, pinkSprite, purpleSprite, orangeSprite, wildcardSprite;

    protected override void OnTileCreated(StandardColour_Tile _tile, SceneObject_TileViewData _tileView, BoardController _boardController)
    {
        base.OnTileCreated(_tile, _tileView, _boardController);
        SetWildcardSprite(_tileView);
    }

    protected override async Task RunTileAnimation(TileAnimationEvent _event, StandardColour_Tile _tile, SceneObject_TileViewData _tileView,
        BoardController _boardController, CancellationToken _cancel)
    {
        if (_event.Type == AnimationType.WildcardMatched)
        {
            await RunMatchedAnimation(_tile.Colour, _tileView, _cancel);
            await Wait.Seconds(ColourShownTime, _cancel);
        }
        if (IsCollected(_event, _tile) && SpawnGoalIconFlyout(_tile, _tileView, _boardController, _cancel)) return;
        await base.RunTileAnimation(_event, _tile, _tileView, _boardController, _cancel);
    }

    /// <summary>Shows the gem taking on a colour, and ends when it has.</summary>
    public async Task RunMatchedAnimation(TileColour _colour, SceneObject_TileViewData _tileView, CancellationToken _cancel)
    {
        if (_tileView.SceneObject is not { IsDestroyed: false } shown
            || shown.GetComponentInChildren<AnimatorCallback>() is not { } moments)
            return;
        moments.ClearCallback();
        moments.Callback += ChangeColour;
        void ChangeColour()
        {
            moments.Callback -= ChangeColour;
            Show(shown, GetColourSprite(_colour));
        }
        var animator = shown.GetComponentInChildren<Animator>();
        animator?.SetBool(prop_ChangedColour, true);
        await animator.WaitForEndAsync(state_ChangeIdle, _cancel);
    }

    public void SetWildcardSprite(SceneObject_TileViewData _tileView) => Show(_tileView.SceneObject, wildcardSprite);

    /// <summary>Shows the gem in a colour that it is about to lose.</summary>
    public void SetStartColour(TileColour _colour, SceneObject_TileViewData _tileView) =>
        Show(_tileView.SceneObject, GetColourSprite(_colour));

    /// <returns>Null for a value that is no colour.</returns>
    public Sprite? GetColourSprite(TileColour _colour) =>
        _colour.Choose(redSprite, greenSprite, blueSprite, yellowSprite, pinkSprite, purpleSprite, orangeSprite, wildcardSprite);

    /// <returns>Whether there is a goal that still counts the gem.</returns>
    public bool SpawnGoalIconFlyout(StandardColour_Tile _tile, SceneObject_TileViewData _tileView, BoardController _boardController,
        CancellationToken _cancel)
    {
        if (_boardController.Goals.FindOpenTarget(goal => goal.GetTarget(_tile)) is not { } target) return false;
        var icon = GetColourSprite(_tile.Colour)
            ?? throw new InvalidOperationException($"No sprite found for tile colour {_tile.Colour} on {Name}");
        Service.Get<Match3EffectsService>().SpawnGoalIconFlyout(icon, _tileView.Position, target, _cancel).Forget();
        return true;
    }

    static void Show(SceneObject? shown, Sprite? sprite)
    {
        if (shown == null) return;
        if (shown.GetComponentInChildren<SpriteRenderer>() is { } picture) picture.Sprite = sprite;
        if (shown.GetComponentInChildren<SpriteMask>() is { } mask) mask.Sprite = sprite;
    }
}
