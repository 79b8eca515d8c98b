using System.Numerics;
using Engine;

namespace Larkspur.Widgets;

/// <summary>Creates a scene's effects in advance, and shows them where they are needed.</summary>
public sealed class FXMaster : Component
{
    static readonly Dictionary<FXTypes, int> poolIndices = [];
    static FXMaster? instance;

    [Authored] FXPoolArray pools = [];

    protected override void Start()
    {
        if (instance != null) EngineLog.Error("Singleton instance already exists!", this);
        instance = this;
        poolIndices.Clear();
        for (int i = 0; i < pools.Count; i++)
        {
            var pool = pools[i];
            pool.objects = new FXPoolObject[Math.Max(pool.poolSize, 0)];
            for (int k = 0; k < pool.objects.Length; k++)
            {
                pool.objects[k] = new(pool.template.Instantiate(Object, inactive: true));
            }
            poolIndices.Add(pool.fXType, i);
        }
    }

    protected override void OnDestroy()
    {
        if (ReferenceEquals(instance, this)) instance = null;
    }

    /// <summary>Restarts the least recently used effect at a position.</summary>
    /// <returns>Null if there is no pool for this type.</returns>
    public static FXPoolObject? EmitFX(FXTypes fxType, Vector3 position, Transform? followTarget = null, Vector3? rotation = null)
    {
        if (instance == null || !poolIndices.TryGetValue(fxType, out int index)) return null;
        var pool = instance.pools[index];
        if (pool.objects.Length == 0) return null;
        pool.currentIndex = (pool.currentIndex + 1) % pool.objects.Length;
        var effect = pool.objects[pool.currentIndex];
        effect.trans.Position = position;
        if (rotation is { } angles) effect.trans.Angles = angles;
        effect.fxTransformFollow.SetTarget(pool.followsTarget ? followTarget : null);
        effect.gameObj.SetActive(false);
        effect.gameObj.SetActive(true);
        return effect;
    }
}

/// <summary>Ready-made copies of one effect, used in turn.</summary>
public sealed class FXPool
{
    public FXTypes fXType;
    public SceneObject template = null!;
    public int poolSize = 10;

    /// <summary>Whether its effects follow their target.</summary>
    public bool followsTarget;

    [NotAuthored] public int currentIndex;
    [NotAuthored] public FXPoolObject[] objects = [];
}

/// <summary>The effects of a scene, in the order in which they are made.</summary>
public sealed class FXPoolArray : List<FXPool>;

/// <summary>One ready-made effect.</summary>
public sealed class FXPoolObject
{
    public FXPoolObject(SceneObject gameObj)
    {
        this.gameObj = gameObj;
        trans = gameObj.Transform;
        pfx = gameObj.GetComponent<ParticleSystem>();
        fxTransformFollow = gameObj.AddComponent<FxTransformFollow>();
    }

    public SceneObject gameObj { get; }
    public Transform trans { get; }
    public ParticleSystem? pfx { get; }
    public FxTransformFollow fxTransformFollow { get; }

    public bool isPFX => pfx is not null;
}

public enum FXTypes { None, SmokePuff }

/// <summary>Follows another object's position and rotation.</summary>
public sealed class FxTransformFollow : Component
{
    Transform? followTarget;

    public void SetTarget(Transform? target) => followTarget = target;

    protected override void LateUpdate()
    {
        if (followTarget.OrNull() is not { } target) return;
        Transform.Position = target.Position;
        Transform.Angles = target.Angles;
    }
}
