using System.Numerics;
using Engine;

namespace Larkspur.Widgets;

/// <summary>Moves the picture within a visual on the same object.</summary>
public sealed class ScrollingUVs : Component
{
    public string uvName = "";

    /// <summary>Pictures a second.</summary>
    public Vector2 speed;

    [NotAuthored] public Vector2 offset;

    Material? material;

    protected override void Awake()
    {
        if (GetComponent<Visual>() is not { } visual)
        {
            EngineLog.Error($"{Name} below {Transform.Parent?.Object.Name} shows nothing that could scroll.", this);
            Enabled = false;
            return;
        }
        material = TextureOffset.MakeOwn(visual);
        offset = TextureOffset.Get(material, "");
    }

    protected override void Update()
    {
        if (material is null) return;
        offset = TextureOffset.Wrap(offset + speed * Clock.DeltaTime, speed);
        TextureOffset.Set(material, uvName, offset);
    }
}
