using System.Globalization;
using System.Numerics;
using Larkspur.GameFramework;
using Larkspur.Utilities;

namespace Veyra.Match3;

/// <summary>A gem with a clock on it. When it explodes, the clock flies to the move counter.</summary>
/// <remarks>
/// The template's first child is what flies. Its first child shows the gem, whose first child shows what is seen in flight.
/// </remarks>
public sealed class TurnBomb_TileViewArchetype : Template_TileViewArchetype<TurnBomb_Tile, Animator_TileViewData>
{
    const int FlightSortingOrder = 1000;

    static readonly int timerChangedProp = Animator.Hash("timerChanged"), lastTurnProperty = Animator.Hash("lastTurn");
    static readonly int explodingProp = Animator.Hash("exploding"), explodedProp = Animator.Hash("exploded");
    static readonly int idleExplodeState = Animator.Hash("IdleExplode"), explodingState = Animator.Hash("Exploding");
    static readonly int destroyedState = Animator.Hash("Destroyed");

    [Authored] Sprite? redSprite, greenSprite, blueSprite, yellowSprite, pinkSprite, purpleSprite, orangeSprite, wildcardSprite;

    /// <summary>What flies to the goals.</summary>
    [Authored] Sprite? redStandardSprite, greenStandardSprite, blueStandardSprite, yellowStandardSprite;
    [Authored] Sprite? pinkStandardSprite, purpleStandardSprite, orangeStandardSprite, wildcardStandardSprite;

    protected override void OnTileCreated(TurnBomb_Tile tile, Animator_TileViewData tileView, BoardController boardController)
    {
        base.OnTileCreated(tile, tileView, boardController);
        if (tileView.SceneObject is not { } shown) return;
        var piece = shown.Transform.GetChild(0);
        ShowSprite(piece.GetChild(0), tile.Colour);
        var label = shown.GetComponentInChildren<Label>(includeInactive: true)!;
        void ShowTurns() => label.Text = tile.RemainingTurns.ToString(CultureInfo.InvariantCulture);
        ShowTurns();
        if (shown.GetComponentInChildren<AnimatorCallback>() is { } moments)
        {
            moments.ClearCallback();        // the object may have been used for another bomb
            moments.Callback += ShowTurns;
        }
        tileView.Animator = shown.GetComponentInChildren<Animator>();
        tileView.Animator?.SetBool(lastTurnProperty, tile.RemainingTurns < 2);
        piece.LocalPosition = Vector3.Zero;
        ShowInFront(piece, false);
    }

    protected override async Task RunTileAnimation(TileAnimationEvent e, TurnBomb_Tile tile, Animator_TileViewData tileView,
        BoardController boardController, CancellationToken cancel)
    {
        if (tileView.Animator is not { IsDestroyed: false } animator || tileView.SceneObject is not { IsDestroyed: false } shown) return;
        switch (e.Type)
        {
            case AnimationType.TurnBombCountdown:
                animator.SetTrigger(timerChangedProp);
                animator.SetBool(lastTurnProperty, tile.RemainingTurns < 2);
                break;
            case AnimationType.TurnBombExplode:
                animator.SetBool(explodingProp, true);
                animator.SetTrigger(timerChangedProp);
                await animator.WaitUntilAsync(
                    state => state.NameHash == idleExplodeState || state.NameHash == explodingState, CancellationToken.None);
                ShowSprite(shown.Transform.GetChild(0).GetChild(0).GetChild(0), tile.Colour);
                await FlyTowardsTurns(cancel, tileView);
                animator.SetBool(explodedProp, true);
                await animator.WaitUntilAsync(state => state.NameHash == destroyedState, CancellationToken.None);
                break;
            case AnimationType.TileDestroyed when !tile.GoalCollectable: return;
        }
        var icon = tile.Colour.Choose(redStandardSprite, greenStandardSprite, blueStandardSprite, yellowStandardSprite,
                pinkStandardSprite, purpleStandardSprite, orangeStandardSprite, wildcardStandardSprite)
            ?? throw new InvalidOperationException("Invalid col");
        if (IsCollected(e, tile) && SpawnGoalIconFlyout(icon, Flat(shown.Transform.Position), tile, boardController, cancel)) return;
        await base.RunTileAnimation(e, tile, tileView, boardController, cancel);
    }

    async Task FlyTowardsTurns(CancellationToken cancel, Animator_TileViewData tileView)
    {
        var match3 = Service.Get<Match3Service>();
        if (match3.BoardUI is not { } board || tileView.SceneObject is not { IsDestroyed: false } shown) return;
        var piece = shown.Transform.GetChild(0);
        var goals = board.GoalUI ?? throw new InvalidOperationException("Goal UI is null on match3 boardUI");
        ShowInFront(piece, true);
        var arc = new FlyoutArc(Flat(piece.Position), goals.GetTurnTargetPosition(), AnimationSettings.GoalFlyoutAnimationSettings);
        for (float passed = 0; passed < arc.Seconds && !cancel.IsCancellationRequested && match3.BoardController is not null
            && !shown.IsDestroyed;)
        {
            passed += Clock.DeltaTime;
            piece.Position = new(arc.At(MathF.Min(1, passed / arc.Seconds)), 0);
            await Wait.NextFrame();
        }
    }

    /// <summary>The move counter is part of the interface, which covers the board.</summary>
    static void ShowInFront(Transform piece, bool isFlying)
    {
        foreach (var part in piece.Object.GetComponentsInChildren<Visual>(includeInactive: true))
        {
            part.Object.Layer = isFlying ? Layer.UI : Layer.Default;
            (part.SortingLayer, part.SortingOrder) = isFlying ? (SortingLayer.UI, FlightSortingOrder) : (SortingLayer.Default, 1);
        }
    }

    void ShowSprite(Transform at, TileColour colour)
    {
        var sprite =
            colour.Choose(redSprite, greenSprite, blueSprite, yellowSprite, pinkSprite, purpleSprite, orangeSprite, wildcardSprite);
        if (sprite != null && at.Object.GetComponent<SpriteRenderer>() is { } picture) picture.Sprite = sprite;
    }
}
