using System.Numerics;

namespace Veyra.Match3;

/// <summary>A gem on the board while it is being repainted.</summary>
sealed class WildcardView(Wildcard_TileViewArchetype _archetype, SceneObject_TileViewData _data) : IWildcardView
{
    public Vector2 Position => _data.Position;

    public Animator? Animator => _data.SceneObject.OrNull()?.GetComponentInChildren<Animator>();

    public Task RunMatchedAnimation(TileColour _colour, CancellationToken _cancellationToken) => _archetype.RunMatchedAnimation(_colour, _data, _cancellationToken);
}
