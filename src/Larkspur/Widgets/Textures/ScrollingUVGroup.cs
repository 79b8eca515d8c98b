using System.Numerics;
using Engine;

namespace Larkspur.Widgets;

/// <summary>Moves the pictures within several visuals in step: they share one material.</summary>
public sealed class ScrollingUVGroup : Component
{
    public List<Visual> targetRenderers = [];
    public string uvName = "";

    /// <summary>Pictures a second.</summary>
    public Vector2 speed;

    [NotAuthored] public Vector2 offset;

    Material? material;

    protected override void Awake()
    {
        if (targetRenderers.Count == 0 || targetRenderers[0] == null)
        {
            EngineLog.Error($"{Name} below {Transform.Parent?.Object.Name} has nothing that could scroll.", this);
            Enabled = false;
            return;
        }
        material = TextureOffset.MakeOwn(targetRenderers[0]);
        foreach (var visual in targetRenderers)
            if (visual != null) visual.Material = material;
    }

    protected override void Update()
    {
        if (material is null) return;
        offset = TextureOffset.Wrap(offset + speed * Clock.DeltaTime, speed);
        TextureOffset.Set(material, uvName, offset);
    }
}
