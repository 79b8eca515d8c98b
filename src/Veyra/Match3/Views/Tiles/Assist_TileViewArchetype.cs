using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Widgets;
using Veyra.Events;

namespace Veyra.Match3;

/// <summary>An inkwell that fills with the matches beside it, and then strikes what the player needs.</summary>
/// <remarks>The template's first child carries picture and animator.</remarks>
public sealed class Assist_TileViewArchetype : Template_TileViewArchetype<Assist_Tile, SceneObject_TileViewData>
{
    /// <summary>How long it stays after its last stroke, and how long each of its lines does, in seconds.</summary>
    const float FarewellDelay = 0.75f, LineTime = 0.5f;

    static readonly int chargingPropId = Animator.Hash("charging"), explodedPropId = Animator.Hash("exploded");
    static readonly int offStateId = Animator.Hash("Off");

    [Authored] Sprite? empty, halfFull, full, activated;
    [Authored] SceneObject? targetLine;
    [Authored] float chargeTime = 0.9f;

    SceneObjectRecycler? targetLineRecycler;

    protected override void OnTileViewInit(Assist_Tile _tile, SceneObject_TileViewData _tileView, BoardController _boardController)
    {
        base.OnTileViewInit(_tile, _tileView, _boardController);
        if (targetLine == null) throw new InvalidOperationException($"targetLine not set on {Name}");
        targetLineRecycler = new(targetLine, BoardContainer);
    }

    protected override void OnTileCreated(Assist_Tile _tile, SceneObject_TileViewData _tileView, BoardController _boardController)
    {
        base.OnTileCreated(_tile, _tileView, _boardController);
        SetAssistSpriteLevel(_tileView, 0);
    }

    protected override async Task RunTileAnimation(TileAnimationEvent _event, Assist_Tile _tile, SceneObject_TileViewData _tileView,
        BoardController _boardController, CancellationToken _cancel)
    {
        if (_tileView.SceneObject is not { IsDestroyed: false } shown) return;
        var effects = Service.Get<Match3EffectsService>();
        var animator = shown.Transform.GetChild(0).Object.GetComponent<Animator>();
        switch (_event.Type)
        {
            case AnimationType.TileDestroyed:
                EventManager.Fire("AssistTileDestroyed", this);
                await Vanish(_tileView, animator, _cancel);
                return;
            case AnimationType.AssistTileTrigger:
                EventManager.Fire(this, new AssistTileTriggerEvent());
                animator?.SetBool(chargingPropId, true);
                await Wait.Seconds(chargeTime);
                return;
            case AnimationType.AssistTileTarget:
                EventManager.Fire(this, new AssistTileTargetEvent());
                await effects.ShowTargetLine(_tile.Position, _event.TargetPos, targetLineRecycler!, LineTime, _cancel);
                return;
            case AnimationType.AssistTileIncremented:
                EventManager.Fire(this, new AssistTileIncrementEvent());
                effects.SpawnTileMatchPFX(_tile);
                SetAssistSpriteLevel(_tileView, _tile.FillAmount + 1);      // the rules raise it after this
                ShowHit(_tileView);
                return;
        }
        await base.RunTileAnimation(_event, _tile, _tileView, _boardController, _cancel);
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

    void SetAssistSpriteLevel(SceneObject_TileViewData _tileView, int _level)
    {
        if (_tileView.SceneObject == null) return;
        var picture = _tileView.SceneObject.Transform.GetChild(0).Object.GetComponent<SpriteRenderer>()!;
        picture.Sprite = _level switch { 0 => empty, 1 => halfFull, 2 => full, _ => activated };
    }
}
