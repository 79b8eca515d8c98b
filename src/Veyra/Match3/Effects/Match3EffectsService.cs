using System.Numerics;
using Larkspur.GameFramework;
using Larkspur.Utilities;
using Larkspur.Widgets;

namespace Veyra.Match3;

/// <summary>
/// Everything that flashes, flies and sparkles over a board, taken from pools that serve all levels. Places on the board are places
/// in the world: the board, this object and the container of the effects all stand at the origin.
/// </summary>
[DependsOn(typeof(Match3Service))]
[InjectOptional(typeof(IPlayerCharacterPool))]
public sealed partial class Match3EffectsService : BaseBehaviour, IServiceStandard, ICoinEffects
{
    Match3Service match3Service = null!;
    Transform effectsContainer = null!;
    SceneObject? tileSelectionIndicator;

    /// <exception cref="InvalidOperationException">There is none yet.</exception>
    public ViewLibrary ViewLibrary => match3Service.OrNull()?.ViewLibrary ?? throw new InvalidOperationException("Service has not been initialised");

    /// <summary>The place in which the present level is played.</summary>
    public Sprite Background => match3Service.OrNull()?.BoardController is { } controller
        ? ViewLibrary.GetBackground(match3Service.CurrentLevelIndex, controller.Level.Difficulty)
        : ViewLibrary.Match3Background;

    /// <summary>The level in play; null between levels.</summary>
    BoardUI? Board => match3Service.OrNull()?.BoardUI;

    public void InitEssentials()
    {
        if (characterContainer is null) throw new InvalidOperationException($"characterContainer not set on {Object.Name}");
        effectsContainer = new SceneObject("Effects Container", Object).Transform;
        characterContainerLocalPos = characterContainer.LocalPosition;
        CreateRecyclers();
        tileSelectionIndicator = ViewLibrary.TileSelectionIndicator.Instantiate(Object);
        SetTileSelectionIndicator(false);
        CreateCashParticles();
        ListenForReactions();
    }

    public void InitFinal() { }

    protected override void Update()
    {
        SteerCoins();
        ReclaimStrayHomingBombs();
    }

    /// <summary>Marks a tile that was selected by tapping.</summary>
    public void SetTileSelectionIndicator(bool _active, Vector3? _position = null)
    {
        if (tileSelectionIndicator == null) return;
        tileSelectionIndicator.SetActive(_active);
        if (_position is { } at) tileSelectionIndicator.Transform.Position = at;
    }

    /// <summary>Hides what waits there to fall into the board.</summary>
    public void SpawnFallTileSpriteMask(Vector3 _position) => spriteMaskRecycler.GetNew().Transform.Position = _position;

    public void ReleaseAllSpriteMasks(bool _destroyAll) => ReleaseAllFromRecycler(spriteMaskRecycler, _destroyAll);
}
