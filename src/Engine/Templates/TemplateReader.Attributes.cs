using System.Numerics;

namespace Engine;

sealed partial class TemplateReader
{
    static readonly string[] attributes = ["name", "rect", "pivot", "position", "rotation", "scale", "tag", "layer", "active"];

    /// <summary>Sets what every object has.</summary>
    static void SetAttribute(SceneObject target, AuthoredNode node, IReadOnlyList<TemplateOffer>? offers = null)
    {
        string text = node.Text ?? throw new ContentException($"{node.Name} is a plain value.");
        switch (node.Name)
        {
            case "name": target.Name = text; break;
            case "rect": RectOf(target, node).Place(text); break;
            case "pivot": SetPivot(RectOf(target, node), Parse<Vector2>(text)); break;
            case "position" when target.Transform is RectTransform rect: rect.AnchoredPosition = Parse<Vector2>(text); break;
            case "position": target.Transform.LocalPosition = Parse<Vector3>(text); break;
            case "rotation": target.Transform.LocalAngles = text.Trim().Contains(' ') ? Parse<Vector3>(text) : new(0, 0, Parse<float>(text)); break;
            case "scale": target.Transform.LocalScale = ParseScale(text); break;
            case "tag": target.Tag = text; break;
            case "layer": target.Layer = Parse<Layer>(text); break;
            case "active": target.SetActive(Parse<bool>(text)); break;
            default:
                string offered = offers is { Count: > 0 } ? $" This template offers {string.Join(", ", offers.Select(o => o.Name).Distinct())}." : "";
                throw new ContentException($"An object has no attribute called {node.Name}.{NearestName.Suggest(node.Name, attributes.Concat(offers?.Select(o => o.Name) ?? []))}{offered}");
        }
    }

    static RectTransform RectOf(SceneObject target, AuthoredNode node) =>
        target.Rect ?? throw new ContentException($"\"{target.Name}\" stands in the world and has no rectangle to take {node.Name}. Give its template a rect.");

    /// <summary>Moves the pivot within the rectangle, which stays where it is.</summary>
    static void SetPivot(RectTransform rect, Vector2 pivot)
    {
        var (min, max) = (rect.OffsetMin, rect.OffsetMax);
        rect.Pivot = pivot;
        rect.OffsetMin = min;
        rect.OffsetMax = max;
    }

    static Vector3 ParseScale(string text)
    {
        if (!text.Trim().Contains(' ')) return new(Parse<float>(text));
        var scale = Parse<Vector3>(text);
        return scale.Z == 0 ? scale with { Z = 1 } : scale;
    }

    static T Parse<T>(string text) => (T)TextValue.Parse(text, typeof(T))!;
}
