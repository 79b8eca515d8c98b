using System.Numerics;

namespace Veyra.Match3;

// A tile that takes a hit and stays is pressed flat for a moment.
partial class TweenTransform_TileViewArchetype<TileType, TileViewType>
{
    const float HitSquash = 0.14f, HitTime = 0.26f;

    /// <summary>Nobody waits for it, and a tile that is moving goes on with that.</summary>
    protected static void ShowHit(TileViewType _tileView)
    {
        if (_tileView.Destroyed || _tileView.Falling || _tileView.ActiveTween.IsActive) return;
        _tileView.ActiveTween = Tween.Punch(() => _tileView.Scale, value => _tileView.Scale = value, new Vector2(HitSquash, -HitSquash), HitTime, SquishVibrato);
        _tileView.CompleteLastTween = true;
    }
}
