using System.Numerics;
using Larkspur.GameFramework;
using Veyra.Match3;

namespace Veyra.Tests.Match3.Boosters;

/// <summary>A screen for a level's boosters that draws nothing.</summary>
sealed class BoosterStage : IService, IBoosterStage, IStaplerTimings
{
    public readonly List<Int2> Explosions = [];
    public readonly List<(Tile Tile, TileColour Start)> Painted = [];

    public bool BoardIsShown { get; set; } = true;

    public IStaplerTimings StaplerTimings => this;

    public SceneObject Panel { get; } = new("Screen");

    public float StaplerMoveToTargetTime => 0.2f;

    public float StaplerPauseAboveTargetTime => 0.1f;

    public float StaplerSnapToTargetTime => 0.1f;

    public float StaperWaitAfterSnapTime => 0.1f;

    public float StaperResetTime => 0.2f;

    public Vector3 BoardToLocalPosition(Int2 position) => new(position.X, -position.Y, 0);

    public void SpawnBombPFX(Int2 position) => Explosions.Add(position);

    public IWildcardView ShowWildcard(Tile tile, TileColour startColour)
    {
        Painted.Add((tile, startColour));
        return new View(tile);
    }

    sealed class View(Tile tile) : IWildcardView
    {
        public Vector2 Position => new(tile.Position.X, -tile.Position.Y);

        public Animator? Animator { get; } = new SceneObject("Gem").AddComponent<Animator>();

        public Task RunMatchedAnimation(TileColour colour, CancellationToken cancel) => Wait.Seconds(0.1f, cancel).AsTask();
    }
}
