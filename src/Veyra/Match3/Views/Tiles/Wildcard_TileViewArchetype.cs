using Larkspur.GameFramework;

namespace Veyra.Match3;

/// <summary>A gem of all colours. It takes on its new colour in a callback of its animation.</summary>
/// <remarks>The template's first sprite and its mask always show the same picture.</remarks>
public sealed class Wildcard_TileViewArchetype : Template_TileViewArchetype<StandardColour_Tile, SceneObject_TileViewData>
{
    /// <summary>How long the new colour is seen before the gem matches, in seconds.</summary>
    const float ColourShownTime = 0.3f;

    static readonly int prop_ChangedColour = Animator.Hash("changedColour"), state_ChangeIdle = Animator.Hash("ChangeIdle");

    [Authored] Sprite? redSprite, greenSprite, blueSprite, yellowSprite, pinkSprite, purpleSprite, orangeSprite, wildcardSprite;

    protected override void OnTileCreated(StandardColour_Tile tile, SceneObject_TileViewData tileView, BoardController boardController)
    {
        base.OnTileCreated(tile, tileView, boardController);
        SetWildcardSprite(tileView);
    }

    protected override async Task RunTileAnimation(TileAnimationEvent e, StandardColour_Tile tile, SceneObject_TileViewData tileView,
        BoardController boardController, CancellationToken cancel)
    {
        if (e.Type == AnimationType.WildcardMatched)
        {
            await RunMatchedAnimation(tile.Colour, tileView, cancel);
            await Wait.Seconds(ColourShownTime, cancel);
        }
        if (IsCollected(e, tile) && SpawnGoalIconFlyout(tile, tileView, boardController, cancel)) return;
        await base.RunTileAnimation(e, tile, tileView, boardController, cancel);
    }

    /// <summary>Shows the gem taking on a colour, and completes when it has.</summary>
    public async Task RunMatchedAnimation(TileColour colour, SceneObject_TileViewData tileView, CancellationToken cancel)
    {
        if (tileView.SceneObject is not { IsDestroyed: false } shown
            || shown.GetComponentInChildren<AnimatorCallback>() is not { } moments)
            return;
        moments.ClearCallback();
        moments.Callback += ChangeColour;
        void ChangeColour()
        {
            moments.Callback -= ChangeColour;
            Show(shown, GetColourSprite(colour));
        }
        var animator = shown.GetComponentInChildren<Animator>();
        animator?.SetBool(prop_ChangedColour, true);
        await animator.WaitForEndAsync(state_ChangeIdle, cancel);
    }

    public void SetWildcardSprite(SceneObject_TileViewData tileView) => Show(tileView.SceneObject, wildcardSprite);

    /// <summary>Shows the gem in a colour that it is about to lose.</summary>
    public void SetStartColour(TileColour colour, SceneObject_TileViewData tileView) => Show(tileView.SceneObject, GetColourSprite(colour));

    /// <returns>Null if the value isn't a colour.</returns>
    public Sprite? GetColourSprite(TileColour colour) =>
        colour.Choose(redSprite, greenSprite, blueSprite, yellowSprite, pinkSprite, purpleSprite, orangeSprite, wildcardSprite);

    /// <returns>Whether there is a goal that still counts the gem.</returns>
    public bool SpawnGoalIconFlyout(StandardColour_Tile tile, SceneObject_TileViewData tileView, BoardController boardController,
        CancellationToken cancel)
    {
        if (boardController.Goals.FindOpenTarget(goal => goal.GetTarget(tile)) is not { } target) return false;
        var icon = GetColourSprite(tile.Colour)
            ?? throw new InvalidOperationException($"No sprite found for tile colour {tile.Colour} on {Name}");
        Service.Get<Match3EffectsService>().SpawnGoalIconFlyout(icon, tileView.Position, target, cancel).Forget();
        return true;
    }

    static void Show(SceneObject? shown, Sprite? sprite)
    {
        if (shown == null) return;
        if (shown.GetComponentInChildren<SpriteRenderer>() is { } picture) picture.Sprite = sprite;
        if (shown.GetComponentInChildren<SpriteMask>() is { } mask) mask.Sprite = sprite;
    }
}
