using System.Numerics;
using Engine;

namespace Larkspur.Widgets;

/// <summary>Draws a line through all objects below a container.</summary>
public sealed class StraightLine : Component
{
    /// <summary>If null, its own object is used.</summary>
    public Transform? pointContainer;

    public bool autoUpdate, loop;
    public Vector3 offset;
    public LineRenderer? lineRenderer;

    readonly List<Vector3> points = [];

    protected override void OnEnable() => UpdatePosition();

    protected override void Update()
    {
        if (autoUpdate) UpdatePosition();
    }

    public void UpdatePosition()
    {
        lineRenderer ??= GetComponent<LineRenderer>();
        if (lineRenderer == null) return;
        points.Clear();
        Collect(pointContainer ?? Transform);
        if (loop && points.Count > 0) points.Add(points[0]);
        lineRenderer.UsesWorldSpace = true;
        lineRenderer.Points.Clear();
        lineRenderer.Points.AddRange(points);
    }

    void Collect(Transform below)
    {
        for (int i = 0; i < below.ChildCount; i++)
        {
            var child = below.GetChild(i);
            points.Add(child.Position + offset);
            Collect(child);
        }
    }
}
