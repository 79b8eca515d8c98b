using Engine;

namespace Larkspur.GameFramework;

// The name of the current state, in the corner of the screen, for whoever works on the game.
public sealed partial class GameFrameworkBootstrapper
{
    Label? debugLabel;

    void DrawDebugFSMData()
    {
        bool isWanted = gameSettings is { DrawDebugFSMData: true } && gameStateMachine != null;
        if (debugLabel != null) debugLabel.Object.SetActive(isWanted);
        if (!isWanted) return;
        if (debugLabel == null) debugLabel = MakeDebugLabel();
        debugLabel.Text = $"Current State: {gameStateMachine!.CurrentStatePath}";
    }

    /// <summary>In pixels, 10 from the lower right corner of the screen.</summary>
    Label MakeDebugLabel()
    {
        var canvas = new SceneObject("StateOverlay", Object, isInterface: true) { Layer = Layer.UI };
        canvas.AddComponent<Canvas>().SortingOrder = int.MaxValue;
        var text = new SceneObject("State", canvas, isInterface: true) { Layer = Layer.UI };
        text.Rect!.Place("fill 10");
        var label = text.AddComponent<Label>();
        label.FontSize = 30;
        label.HasTags = false;
        label.Alignment = TextAlignment.Right;
        label.VerticalAlignment = VerticalTextAlignment.Bottom;
        return label;
    }
}
