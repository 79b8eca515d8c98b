using System.Numerics;

namespace Veyra.Match3;

/// <summary>The view of a gem that is being repainted.</summary>
public interface IWildcardView
{
    Vector2 Position { get; }

    /// <summary>The first on the view's object or below it.</summary>
    Animator? Animator { get; }

    /// <summary>Shows the gem taking on a colour, and ends when it has.</summary>
    Task RunMatchedAnimation(TileColour _colour, CancellationToken _cancellationToken);
}
