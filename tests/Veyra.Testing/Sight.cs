using System.Numerics;
using System.Text.RegularExpressions;
using Larkspur.GameFramework;
using Larkspur.UIPanels;
using Larkspur.Widgets;
using Veyra.UI;

namespace Veyra.Tests.WholeGame;

/// <summary>Something clickable, and a point on the screen where nothing covers it.</summary>
sealed record Control(Component Handler, Vector2 Point)
{
    /// <summary>The id of its panel; empty for objects in the room.</summary>
    public string Panel => Handler.GetComponentInParent<UIPanel>()?.PanelId.ToString() ?? "";

    /// <summary>The operations that the content has bound to it.</summary>
    public IEnumerable<string> Operations => Handler switch
    {
        _ when Owner<HubWorldButton>() is { } button => button.pressed.Calls.Select(call => call.Operation),
        SuperButton button => button.Press.Calls.Concat(button.onAnimFinish.Calls).Select(call => call.Operation),
        Button button => button.Press.Calls.Select(call => call.Operation),
        _ => [],
    };

    public T? Owner<T>() where T : Component => Handler.GetComponentInParent<T>();

    public bool Does(params string[] operations) => Operations.Intersect(operations).Any();

    public override string ToString() => $"{Panel}/{Handler.Name}({string.Join(' ', Operations)})";
}

/// <summary>What a player can see.</summary>
static partial class Sight
{
    /// <summary>Where to try a control, as fractions of its rectangle, centre first.</summary>
    static readonly Vector2[] spots = [new(0.5f, 0.5f), new(0.2f, 0.5f), new(0.8f, 0.5f), new(0.5f, 0.15f), new(0.5f, 0.85f)];

    /// <summary>Everything that a click can reach now.</summary>
    public static List<Control> Controls()
    {
        var found = new List<Control>();
        foreach (var handler in Scenes.FindAll<Component>())
        {
            if (handler is not IPointerClickHandler || handler is Selectable { IsInteractable: false } || !handler.IsActiveAndEnabled)
                continue;
            if (!found.Exists(known => known.Handler.Object == handler.Object) && FindPoint(handler.Object) is { } point)
                found.Add(new(handler, point));
        }
        return found;
    }

    public static IEnumerable<UIPanel> OpenPanels() => Scenes.FindAll<UIPanel>().Where(panel => panel.Object.ActiveInHierarchy);

    /// <summary>Labels that report a missing text, or show an unfilled placeholder.</summary>
    public static IEnumerable<string> BrokenTexts() => Scenes.FindAll<Label>()
        .Where(label => label.IsActiveAndEnabled && BrokenText().IsMatch(label.Text))
        .Select(label => $"{label.GetComponentInParent<UIPanel>()?.Name}/{label.Name}: {label.Text}");

    /// <summary>For a failed test's message.</summary>
    public static string Describe() =>
        $"State: {GameFSM.FSM.CurrentStatePath}\nPanels: {string.Join(", ", OpenPanels().Select(panel => panel.PanelId))}"
        + $"\nControls: {string.Join(", ", Controls())}";

    static Vector2? FindPoint(SceneObject control)
    {
        if (control.Rect is not { } rect || (control.GetComponentInParent<Canvas>()?.Viewer ?? Camera.Main) is not { } camera) return null;
        var area = rect.Rect;
        foreach (var spot in spots)
        {
            Vector2 point = camera.WorldToScreen(rect.TransformPoint(new(area.X + area.Width * spot.X, area.Y + area.Height * spot.Y, 0)));
            bool isOnScreen = point is { X: > 0, Y: > 0 } && point.X < Screen.Width && point.Y < Screen.Height;
            if (isOnScreen && Answering(Canvases.HitTest(point, out _)) == control) return point;
        }
        return null;
    }

    static SceneObject? Answering(SceneObject? hit)
    {
        while (hit != null && !hit.Components.Any(part => part is IPointerClickHandler && part.IsActiveAndEnabled))
            hit = hit.Transform.Parent?.Object;
        return hit;
    }

    [GeneratedRegex(@"Bad Loc Hash|Bad Row ID|does not contain any text|\[\d\]")]
    private static partial Regex BrokenText();
}
