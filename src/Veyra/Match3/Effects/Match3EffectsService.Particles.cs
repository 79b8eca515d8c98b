using System.Numerics;
using Larkspur.Widgets;

namespace Veyra.Match3;

// Bursts of particles. Each goes back to its pool by itself once its last particle has died.
partial class Match3EffectsService
{
    /// <param name="_rotation">In degrees.</param>
    public void SpawnPFX(Match3PFXType _type, Int2 _boardPosition, float _rotation)
    {
        if (Board is { } board) SpawnPFX(_type, Flat(board.BoardToLocalPosition(_boardPosition)), _rotation);
    }

    /// <inheritdoc cref="SpawnPFX(Match3PFXType, Int2, float)"/>
    public void SpawnPFX(Match3PFXType _type, Vector2 _position, float _rotation)
    {
        var effect = Burst(PFXRecycler(_type));
        effect.LocalPosition = new(_position, 0);
        effect.LocalRotation = _rotation;
    }

    /// <summary>Along the way of a swap.</summary>
    public void SpawnSwipePFX(TileSwap? _swap)
    {
        if (_swap is null) return;
        var (from, to) = (_swap.TileAStartPosition, _swap.TileBStartPosition);
        bool isHorizontal = _swap.TileB is { } other && other.Position.Y == _swap.TileA.Position.Y;
        SpawnPFX(Match3PFXType.Swipe, new Vector2(from.X + to.X, -(from.Y + to.Y)) * 0.5f, isHorizontal ? 0 : 90);
    }

    /// <summary>In the colour of the tile. A match that leaves a bomb behind shows that instead.</summary>
    public void SpawnTileMatchPFX(Tile _tile, TileMatch? _match = null)
    {
        if (Board is { } board && _match is not { MatchWillSpawnBooster: true }) SpawnFor(_tile, tileMatchPfxRecycler, board);
    }

    /// <summary>Where a match creates a bomb.</summary>
    public void SpawnTileMatchBoosterSpawnPFX(Tile _tile)
    {
        if (Board is { } board) SpawnFor(_tile, tileMatchBoosterPfxRecycler, board);
    }

    static void SpawnFor(Tile tile, SceneObjectRecycler recycler, BoardUI board)
    {
        var effect = Burst(recycler);
        effect.Position = board.BoardToLocalPosition(tile.Position);
        if (tile is IMatchableTile coloured) effect.Object.GetComponent<TileColourParticles>()?.Show(coloured.Colour);
    }

    static Transform Burst(SceneObjectRecycler recycler)
    {
        var effect = recycler.GetNew();
        (effect.GetComponent<ParticleEffectRecycler>() ?? effect.AddComponent<ParticleEffectRecycler>()).SetRecycler(recycler);
        return effect.Transform;
    }

    SceneObjectRecycler PFXRecycler(Match3PFXType type) =>
        pfxRecyclers.GetValueOrDefault(type) ?? throw new InvalidOperationException($"No PFX recycler created for match3 pfx type: {type}");

    static Vector2 Flat(Vector3 position) => new(position.X, position.Y);
}
