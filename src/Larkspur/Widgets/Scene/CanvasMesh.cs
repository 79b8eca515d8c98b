using Engine;
using Larkspur.Utilities;

namespace Larkspur.Widgets;

/// <summary>Shows a mesh on a canvas.</summary>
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

/// <summary>Sets the sorting layer and order of the mesh on its object.</summary>
public sealed class MeshSortingLayer : BaseBehaviour
{
    [Authored] SortingLayer sortingLayer = SortingLayer.Default;
    [Authored] int sortingOrder;

    protected override void OnEnable()
    {
        if (GetComponent<MeshRenderer>() is not { } mesh) return;
        mesh.SortingLayer = sortingLayer;
        mesh.SortingOrder = sortingOrder;
    }
}
