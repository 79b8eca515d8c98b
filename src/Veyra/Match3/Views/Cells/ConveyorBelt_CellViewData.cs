namespace Veyra.Match3;

public sealed class ConveyorBelt_CellViewData : SpriteRenderer_CellViewData
{
    /// <summary>The tick of the last movement that was shown.</summary>
    public uint ShownMoveTick;

    /// <summary>How far the present movement has come, in cells.</summary>
    public float Travel;

    public bool IsMoving => ActiveTween.IsActive;
}
