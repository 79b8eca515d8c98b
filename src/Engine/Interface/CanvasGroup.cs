namespace Engine;

/// <summary>
/// Fades everything below its object, and decides whether it takes input. Once enabled, it appears as a whole as soon as its pictures
/// are ready; they are rendered in the background, without delaying frames.
/// </summary>
public sealed class CanvasGroup : Component, IPaintScope
{
    // If there are any, an invisible group may still contain something visible.
    static int groupsThatIgnoreParents;

    float alpha = 1, opacityBefore;
    bool ignoresParentGroups, isCounted, isComing;

    /// <summary>0 hides everything below, but it still takes the pointer.</summary>
    public float Alpha { get => alpha; set => alpha = Math.Clamp(value, 0, 1); }

    /// <summary>If false, controls below ignore presses. They keep their look, so that nothing flashes while a panel moves in.</summary>
    public bool Interactable = true;

    /// <summary>If false, the pointer reaches whatever is behind.</summary>
    public bool BlocksPointer = true;

    /// <summary>Ignores the groups above this one.</summary>
    public bool IgnoresParentGroups
    {
        get => ignoresParentGroups;
        set { ignoresParentGroups = value; Count(); }
    }

    protected internal override void OnEnable()
    {
        Count();
        isComing = true;
    }

    protected internal override void OnDisable() => Count();

    void Count()
    {
        bool counts = ignoresParentGroups && IsActiveAndEnabled;
        if (counts == isCounted) return;
        isCounted = counts;
        groupsThatIgnoreParents += counts ? 1 : -1;
    }

    bool IPaintScope.BeginPaint(Painter painter)
    {
        isComing = isComing && !painter.IsReady(Object);
        if (isComing) return false;
        if (alpha <= 0 && groupsThatIgnoreParents == 0) return false;
        opacityBefore = painter.PushOpacity(alpha);
        if (ignoresParentGroups) painter.PopOpacity(alpha);     // sets it, whatever it was
        return true;
    }

    void IPaintScope.EndPaint(Painter painter) => painter.PopOpacity(opacityBefore);

    /// <summary>Whether the groups on and above an object let its controls take input.</summary>
    internal static bool AllowsInteraction(SceneObject at)
    {
        for (var above = at; above != null; above = above.Transform.Parent?.Object)
        {
            if (above.GetComponent<CanvasGroup>() is not { IsActiveAndEnabled: true } group) continue;
            if (!group.Interactable) return false;
            if (group.ignoresParentGroups) return true;
        }
        return true;
    }

    /// <summary>The combined opacity of the groups above an object.</summary>
    internal static float AlphaAbove(SceneObject at)
    {
        float alpha = 1;
        for (var above = at.Transform.Parent; above != null; above = above.Parent)
        {
            if (above.Object.GetComponent<CanvasGroup>() is not { IsActiveAndEnabled: true } group) continue;
            alpha *= group.alpha;
            if (group.ignoresParentGroups) break;
        }
        return alpha;
    }
}
