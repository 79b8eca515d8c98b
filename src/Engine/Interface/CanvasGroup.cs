namespace Engine;

/// <summary>
/// Dims everything below its object, and decides whether it answers the player. What is switched on comes into sight as a whole, as soon as
/// its pictures are ready: they are drawn in the background meanwhile, and hold up no frame.
/// </summary>
public sealed class CanvasGroup : Component, IPaintScope
{
    // While there are any, a group that can't be seen may still hold something that can.
    static int groupsThatIgnoreParents;

    float alpha = 1, opacityBefore;
    bool ignoresParentGroups, isCounted, isComing;

    /// <summary>0 hides everything below, which still takes the pointer.</summary>
    public float Alpha { get => alpha; set => alpha = Math.Clamp(value, 0, 1); }

    /// <summary>False makes controls below refuse presses. They keep their look, so that nothing flashes while a panel moves in.</summary>
    public bool Interactable = true;

    /// <summary>False lets the pointer through to what lies behind.</summary>
    public bool BlocksPointer = true;

    /// <summary>Makes the groups above this one count for nothing here.</summary>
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

    /// <summary>Whether the groups around an object, and on it, let its controls answer.</summary>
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

    /// <summary>The product of the groups above an object.</summary>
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
