namespace Engine;

public sealed partial class SceneObject
{
    /// <summary>
    /// Makes a copy of this object, a template or one of a scene, with all below it. References among the copied objects lead
    /// into the copy; all others stay. The copy keeps its local placement, goes last among its siblings, and its name ends in
    /// "(Clone)". Its components wake once all is in place.
    /// </summary>
    /// <param name="parent">Null puts it at the root of the current scene.</param>
    /// <param name="inactive">True leaves it switched off, so that none of its components has woken.</param>
    public SceneObject Instantiate(SceneObject? parent = null, bool inactive = false)
    {
        var copy = CopyTree(out _);
        copy.Name += "(Clone)";
        if (inactive) copy.ActiveSelf = false;
        copy.Enliven();
        if (parent is null) Scenes.Current.Add(copy);
        else copy.Transform.SetParent(parent.Transform, keepWorldPlacement: false);
        return copy;
    }

    /// <summary>A copy that lies outside all scenes and doesn't live yet.</summary>
    /// <param name="copier">Knows what in the copy stands for what in the original.</param>
    internal SceneObject CopyTree(out ValueCopier copier)
    {
        if (IsDestroyed) throw new InvalidOperationException($"\"{Name}\" is destroyed and can't be copied.");
        copier = new ValueCopier();
        var components = new List<(Component From, Component To)>();
        var copy = CopyObjects(this, copier, components);
        foreach (var (from, to) in components) copier.CopyMembers(from, to);
        return copy;
    }

    static SceneObject CopyObjects(SceneObject from, ValueCopier copier, List<(Component, Component)> components)
    {
        var to = new SceneObject(from.Name, from.Transform is RectTransform, isLive: false) { Tag = from.Tag, Layer = from.Layer, ActiveSelf = from.ActiveSelf };
        to.Transform.CopyPlacementFrom(from.Transform);
        copier.Add(from, to);
        foreach (var component in from.components)
        {
            var copied = to.Attach((Component)Activator.CreateInstance(component.GetType(), nonPublic: true)!);
            copier.Add(component, copied);
            components.Add((component, copied));
        }
        foreach (var child in from.Transform.Children)
            CopyObjects(child.Object, copier, components).Transform.HangBelow(to.Transform);
        return to;
    }

    void Enliven()
    {
        IsLive = true;
        foreach (var child in Transform.Children) child.Object.Enliven();
    }
}
