namespace Engine;

public sealed partial class Painter
{
    /// <summary>Paints an object and all below it in tree order, as canvases do.</summary>
    public void PaintTree(SceneObject root)
    {
        if (!root.ActiveInHierarchy) return;
        var components = root.Components;
        int begun = 0;
        bool isShown = true;
        for (; isShown && begun < components.Count; begun++)
        {
            if (components[begun] is not IPaintScope scope || !components[begun].IsActiveAndEnabled) continue;
            Enter(root.Transform);
            isShown = scope.BeginPaint(this);
        }
        if (isShown)
        {
            PaintOwn(root);
            PaintBelow(root);
        }
        else begun--;       // the one that said no has begun nothing
        while (--begun >= 0)
            if (components[begun] is IPaintScope scope && components[begun].IsActiveAndEnabled)
            {
                Enter(root.Transform);
                scope.EndPaint(this);
            }
    }

    /// <summary>Paints what lies below an object, but not the object itself.</summary>
    public void PaintBelow(SceneObject parent)
    {
        for (int i = 0; i < parent.Transform.ChildCount; i++) PaintTree(parent.Transform.GetChild(i).Object);
    }

    void PaintOwn(SceneObject at)
    {
        // Below a canvas only layers that were chosen count: nobody has to mark each label as belonging to the interface.
        if (at.Layer != Layer.Default && (at.Layer & Layers) == 0) return;
        var components = at.Components;
        for (int i = 0; i < components.Count; i++)
            if (components[i] is Visual { IsActiveAndEnabled: true, PaintsTree: false } visual) PaintOne(visual);
    }
}
