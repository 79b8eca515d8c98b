using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Widgets;
using Veyra.Events;

namespace Veyra.Match3;

/// <summary>An inkwell that fills up with adjacent matches, then strikes what the player needs.</summary>
/// <remarks>The template's first child has the picture and the animator.</remarks>
public sealed class Assist_TileViewArchetype : Template_TileViewArchetype<Assist_Tile, SceneObject_TileViewData>
{
    /// <summary>How long it stays after its last strike, and how long each of its lines is shown, in seconds.</summary>
    const float FarewellDelay = 0.75f, LineTime = 0.5f;

    static readonly int chargingPropId = Animator.Hash("charging"), explodedPropId = Animator.Hash("exploded");
    static readonly int offStateId = Animator.Hash("Off");

    [Authored] Sprite? empty, halfFull, full, activated;
    [Authored] SceneObject? targetLine;
    [Authored] float chargeTime = 0.9f;

    SceneObjectRecycler? targetLineRecycler;

    protected override void OnTileViewInit(Assist_Tile tile, SceneObject_TileViewData tileView, BoardController boardController)
    {
        base.OnTileViewInit(tile, tileView, boardController);
        if (targetLine == null) throw new InvalidOperationException($"targetLine not set on {Name}");
        targetLineRecycler = new(targetLine, BoardContainer);
    }

    protected override void OnTileCreated(Assist_Tile tile, SceneObject_TileViewData tileView, BoardController boardController)
    {
        base.OnTileCreated(tile, tileView, boardController);
        SetAssistSpriteLevel(tileView, 0);
    }

    protected override async Task RunTileAnimation(TileAnimationEvent e, Assist_Tile tile, SceneObject_TileViewData tileView,
        BoardController boardController, CancellationToken cancel)
    {
        if (tileView.SceneObject is not { IsDestroyed: false } shown) return;
        var effects = Service.Get<Match3EffectsService>();
        var animator = shown.Transform.GetChild(0).Object.GetComponent<Animator>();
        switch (e.Type)
        {
            case AnimationType.TileDestroyed:
                EventManager.Fire("AssistTileDestroyed", this);
                await Vanish(tileView, animator, cancel);
                return;
            case AnimationType.AssistTileTrigger:
                EventManager.Fire(this, new AssistTileTriggerEvent());
                animator?.SetBool(chargingPropId, true);
                await Wait.Seconds(chargeTime);
                return;
            case AnimationType.AssistTileTarget:
                EventManager.Fire(this, new AssistTileTargetEvent());
                await effects.ShowTargetLine(tile.Position, e.TargetPos, targetLineRecycler!, LineTime, cancel);
                return;
            case AnimationType.AssistTileIncremented:
                EventManager.Fire(this, new AssistTileIncrementEvent());
                effects.SpawnTileMatchPFX(tile);
                SetAssistSpriteLevel(tileView, tile.FillAmount + 1);      // the rules raise it after this
                ShowHit(tileView);
                return;
        }
        await base.RunTileAnimation(e, tile, tileView, boardController, cancel);
    }

    static async Task Vanish(SceneObject_TileViewData view, Animator? animator, CancellationToken cancel)
    {
        view.ViewState = ViewState.AnimatingPassive;
        try
        {
            await Wait.Seconds(FarewellDelay);
            if (cancel.IsCancellationRequested || animator is not { IsDestroyed: false }) return;
            animator.SetBool(explodedPropId, true);
            await animator.WaitForEndAsync(offStateId, cancel);
        }
        finally { view.ViewState = ViewState.AtRest; }
    }

    void SetAssistSpriteLevel(SceneObject_TileViewData tileView, int level)
    {
        if (tileView.SceneObject == null) return;
        var picture = tileView.SceneObject.Transform.GetChild(0).Object.GetComponent<SpriteRenderer>()!;
        picture.Sprite = level switch { 0 => empty, 1 => halfFull, 2 => full, _ => activated };
    }
}
