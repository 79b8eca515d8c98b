using Engine;
using Larkspur.Utilities;

namespace Larkspur.Widgets;

/// <summary>Says what the mesh on its object covers and what covers it.</summary>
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
