using Engine;

namespace Larkspur.Widgets;

/// <summary>Shows a mesh among the pictures of a canvas.</summary>
public sealed class CanvasMesh : Component
{
    public MeshRenderer canvasRenderer = null!;
    public Material? material;
    public Mesh? CustomMesh;

    protected override void Update()
    {
        if (CustomMesh == null) return;
        canvasRenderer.Material = material;
        canvasRenderer.Mesh = CustomMesh;
    }

    protected override void OnDisable()
    {
        if (canvasRenderer != null) canvasRenderer.Mesh = null;
    }
}
