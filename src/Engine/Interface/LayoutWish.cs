namespace Engine;

/// <summary>How large a rectangle would like to be on one axis. Negative numbers say nothing.</summary>
/// <param name="Flexible">Its share of the room that is left over, relative to its neighbours.</param>
public readonly record struct LayoutWish(float Min = -1, float Preferred = -1, float Flexible = -1)
{
    /// <summary>The wish of a rectangle, from all its components. The preferred size is never below the least one.</summary>
    public static LayoutWish Of(RectTransform rect, int axis)
    {
        float min = 0, preferred = 0, flexible = 0;
        int minFrom = int.MinValue, preferredFrom = int.MinValue, flexibleFrom = int.MinValue;
        var components = rect.Object.Components;
        for (int i = 0; i < components.Count; i++)
        {
            if (components[i] is not ILayoutElement element || !components[i].IsActiveAndEnabled) continue;
            var wish = element.GetWish(axis);
            int priority = element.LayoutPriority;
            Take(wish.Min, priority, ref min, ref minFrom);
            Take(wish.Preferred, priority, ref preferred, ref preferredFrom);
            Take(wish.Flexible, priority, ref flexible, ref flexibleFrom);
        }
        return new(min, Math.Max(min, preferred), flexible);
    }

    static void Take(float value, int priority, ref float best, ref int bestFrom)
    {
        if (value < 0 || priority < bestFrom) return;
        best = priority > bestFrom ? value : Math.Max(best, value);
        bestFrom = priority;
    }
}
