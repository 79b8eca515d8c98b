using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.UIPanels;
using Larkspur.Utilities;
using Veyra.Events;
using Veyra.Match3;

namespace Veyra.UI;

/// <summary>The room behind the board. It is drawn by the camera that shows the board, and stays while that one shakes.</summary>
public sealed class PNL_Match3Background : UIPanel
{
    /// <summary>A canvas of its own, with one picture.</summary>
    [Authored] SceneObject? backdropTemplate;

    SceneObject? backdrop;

    // The panel stays open between levels.
    protected override void OnInit() => EventManager.Listen<LevelBoardCreatedEvent>(ShowPlace, this);

    protected override void OnTurnOn()
    {
        if (backdrop == null)
        {
            backdrop = backdropTemplate.Required(this).Instantiate();
            backdrop.GetComponent<Canvas>()!.Camera = Camera.Main;
        }
        backdrop.SetActive(true);
        ShowPlace();
    }

    protected override void OnHidden() => backdrop.OrNull()?.SetActive(false);

    protected override void OnDestroy() => Destroy(backdrop.OrNull());

    void ShowPlace()
    {
        if (backdrop is { IsDestroyed: false, ActiveSelf: true }) backdrop.GetComponentInChildren<Image>()!.Sprite = Service.Get<Match3EffectsService>().Background;
    }
}
