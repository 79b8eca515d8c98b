namespace Engine;

public sealed partial class SceneObject
{
    /// <summary>The object's own switch; see <see cref="ActiveInHierarchy"/> for whether it really is on.</summary>
    public bool ActiveSelf { get; private set; } = true;

    /// <summary>True when this object and everything above it is switched on, and it is part of a scene.</summary>
    public bool ActiveInHierarchy { get; private set; }

    /// <summary>Switches the object on or off; wake, enable and disable callbacks run inside this call.</summary>
    public void SetActive(bool active)
    {
        if (IsDestroyed || ActiveSelf == active) return;
        ActiveSelf = active;
        Transform.Parent?.ChildrenChanged();
        RefreshActivity();
    }

    /// <summary>Brings the active state below this object up to date after it was switched or moved in the tree.</summary>
    internal void RefreshActivity()
    {
        if (!IsLive) return;
        bool isOn = ActiveSelf && (Transform.Parent is { } parent ? parent.Object.ActiveInHierarchy : Scene != null);
        if (isOn == ActiveInHierarchy) return;
        MarkActivity(this, isOn);
        ComponentLife.RefreshTree(this);
    }

    static void MarkActivity(SceneObject at, bool isOn)
    {
        at.ActiveInHierarchy = isOn;
        for (int i = 0; i < at.Transform.ChildCount; i++)
        {
            var child = at.Transform.GetChild(i).Object;
            bool childIsOn = isOn && child.ActiveSelf;
            if (childIsOn != child.ActiveInHierarchy) MarkActivity(child, childIsOn);
        }
    }
}
