namespace Veyra.Match3;

/// <summary>A bomb of any kind.</summary>
public class Bomb_Tile(BombType _bombType, ITileArchetype _tileArchetype, Int2 _position, int _health, Match3Level.LevelTile _levelTile)
    : TappableTile(_tileArchetype, _position, _health, _levelTile), ISelectableTile
{
    public readonly BombType BombType = _bombType;

    /// <summary>Has gone off; set once.</summary>
    public bool Exploded;

    /// <summary>What a flight of this bomb would hit where it lands, if that matters for the choice of its target.</summary>
    public BombDamage.DamageProfile? HomingDamageProfile;

    /// <summary>The target of each flight by its index. Null until the bomb first flies.</summary>
    public List<HomingTarget?>? HomingTargets;

    public override bool CanFall => true;

    public override int LayoutHash => (base.LayoutHash * 31 + (int)BombType) * 31 + (Exploded ? 1 : 0);

    public virtual void OnTileSelected(bool _selectionOn, BaseViewData _viewData) { }

    protected internal override void OnBoardCopied(BoardCopy _copy)
    {
        base.OnBoardCopied(_copy);
        HomingTargets = HomingTargets?.ConvertAll(target => target is null ? null : _copy.Of(target));
    }
}
