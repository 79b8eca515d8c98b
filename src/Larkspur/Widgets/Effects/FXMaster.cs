using System.Numerics;
using Engine;

namespace Larkspur.Widgets;

/// <summary>Makes the effects of a scene ahead of time and shows them where they are wanted.</summary>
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

    /// <summary>Restarts the effect that was used longest ago, and puts it to a place.</summary>
    /// <returns>Nothing when no pool serves the kind.</returns>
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
