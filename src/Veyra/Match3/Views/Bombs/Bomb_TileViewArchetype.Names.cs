namespace Veyra.Match3;

// What the animators of bombs, standing or flying, have in common.
partial class Bomb_TileViewArchetype
{
    internal static readonly int ExplodedAnimPropId = Animator.Hash("exploded");
    internal static readonly int DoubleExplodedAnimPropId = Animator.Hash("doubleExploded");
    internal static readonly int ChargeAnimPropId = Animator.Hash("charging");
    internal static readonly int RaisedAnimPropId = Animator.Hash("raised");
    internal static readonly int InitialAnimPropId = Animator.Hash("initial");

    internal static readonly int ExplosionAnimStateId = Animator.Hash("Explode");
    internal static readonly int ExplosionDoubleAnimStateId = Animator.Hash("DoubleExplode");
    internal static readonly int RaiseAnimStateId = Animator.Hash("Raise");
    internal static readonly int ExplodeAnimStateId = ExplosionAnimStateId;
    internal static readonly int OffAnimStateId = Animator.Hash("Off");
}
