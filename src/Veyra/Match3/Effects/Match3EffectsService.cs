using System.Numerics;
using Larkspur.GameFramework;
using Larkspur.Utilities;
using Larkspur.Widgets;

namespace Veyra.Match3;

/// <summary>
/// All the effects over a board, taken from pools that all levels share. Board positions are world positions: the board, this
/// object and the effects container are all at the origin.
/// </summary>
[DependsOn(typeof(Match3Service))]
[InjectOptional(typeof(IPlayerCharacterPool))]
public sealed partial class Match3EffectsService : BaseBehaviour, IServiceStandard, ICoinEffects
{
    Match3Service match3Service = null!;
    Transform effectsContainer = null!;
    SceneObject? tileSelectionIndicator;

    /// <exception cref="InvalidOperationException">The service isn't initialised yet.</exception>
    public ViewLibrary ViewLibrary =>
        match3Service.OrNull()?.ViewLibrary ?? throw new InvalidOperationException("Service has not been initialised");

    /// <summary>The background of the current level.</summary>
    public Sprite Background => match3Service.OrNull()?.BoardController is { } controller
        ? ViewLibrary.GetBackground(LevelServices.Levels.CurrentLevelIndex + (LevelServices.IsEndless ? LevelServices.LevelNumber : 0),
            controller.Level.Difficulty)
        : ViewLibrary.Match3Background;

    /// <summary>The board on screen; null between levels.</summary>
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
    public void SetTileSelectionIndicator(bool active, Vector3? position = null)
    {
        if (tileSelectionIndicator == null) return;
        tileSelectionIndicator.SetActive(active);
        if (position is { } at) tileSelectionIndicator.Transform.Position = at;
    }

    /// <summary>Hides tiles that wait there to fall onto the board.</summary>
    public void SpawnFallTileSpriteMask(Vector3 position) => spriteMaskRecycler.GetNew().Transform.Position = position;

    public void ReleaseAllSpriteMasks(bool destroyAll) => ReleaseAllFromRecycler(spriteMaskRecycler, destroyAll);

    // Each kind of effect has its own pool, without a limit. The end of a level empties them.

    /// <summary>All the pools below.</summary>
    readonly List<SceneObjectRecycler> pools = [];
    readonly Dictionary<Match3PFXType, SceneObjectRecycler> pfxRecyclers = [];

    SceneObjectRecycler rainbowReplaceRecycler = null!, rainbowTargetLineRecycler = null!, iconFlyoutRecycler = null!;
    SceneObjectRecycler duelRocketRecycler = null!, quadRocketRecycler = null!, boosterCombineRecycler = null!, homingBombRecycler = null!;
    SceneObjectRecycler tileMatchPfxRecycler = null!, tileMatchBoosterPfxRecycler = null!, spriteMaskRecycler = null!;

    void CreateRecyclers()
    {
        var library = ViewLibrary;
        foreach (var type in Enum.GetValues<Match3PFXType>()) pfxRecyclers[type] = PoolOf(library.GetPFXTemplate(type));
        rainbowReplaceRecycler = PoolOf(library.RainbowReplaceTemplate);
        rainbowTargetLineRecycler = PoolOf(library.RainbowTargetLineTemplate);
        homingBombRecycler = PoolOf(library.HomingBombTemplate);
        duelRocketRecycler = PoolOf(library.DuelRocketLaunchTemplate);
        quadRocketRecycler = PoolOf(library.QuadRocketLaunchTemplate);
        boosterCombineRecycler = PoolOf(library.BoosterCombineTemplate);
        tileMatchPfxRecycler = PoolOf(library.TileMatchPfx);
        tileMatchBoosterPfxRecycler = PoolOf(library.TileMatchBoosterPfx);
        spriteMaskRecycler = PoolOf(library.SpriteMaskTemplate);
        iconFlyoutRecycler = PoolOf(CreateIconFlyoutTemplate());
    }

    SceneObjectRecycler PoolOf(SceneObject template)
    {
        var pool = new SceneObjectRecycler(template, effectsContainer);
        pools.Add(pool);
        return pool;
    }

    /// <summary>Reclaims everything as soon as a level ends.</summary>
    public void ClearAllEffects()
    {
        ReleaseAllRecyclerObjects(false);
        cashParticleSystem.Clear();
        goalFlyoutCount = 0;
        ShowCharacterCancellationSource?.Cancel();
        ShowCharacterCancellationSource = null;
        ReturnCharacter();
    }

    /// <summary>Destroys what the level has left behind. The pools fill up again in the next one.</summary>
    public void CleanupEffects()
    {
        ReleaseAllRecyclerObjects(true);
        for (int i = effectsContainer.ChildCount - 1; i >= 0; i--) Destroy(effectsContainer.GetChild(i).Object);
        SetTileSelectionIndicator(false);
    }

    public void ReleaseAllRecyclerObjects(bool destroyAll)
    {
        foreach (var recycler in pools) ReleaseAllFromRecycler(recycler, destroyAll);
    }

    public void ReleaseAllFromRecycler(SceneObjectRecycler? recycler, bool destroyAll)
    {
        if (destroyAll) recycler?.DestroyAll();
        else recycler?.ReleaseAll();
    }

    // Particle bursts. Each returns to its pool on its own when its last particle has died.

    /// <param name="rotation">In degrees.</param>
    public void SpawnPFX(Match3PFXType type, Int2 boardPosition, float rotation)
    {
        if (Board is { } board) SpawnPFX(type, Flat(board.BoardToLocalPosition(boardPosition)), rotation);
    }

    /// <inheritdoc cref="SpawnPFX(Match3PFXType, Int2, float)"/>
    public void SpawnPFX(Match3PFXType type, Vector2 position, float rotation)
    {
        var effect = Burst(PFXRecycler(type));
        effect.LocalPosition = new(position, 0);
        effect.LocalRotation = rotation;
    }

    /// <summary>Follows the path of a swap.</summary>
    public void SpawnSwipePFX(TileSwap? swap)
    {
        if (swap is null) return;
        var (from, to) = (swap.TileAStartPosition, swap.TileBStartPosition);
        bool isHorizontal = swap.TileB is { } other && other.Position.Y == swap.TileA.Position.Y;
        SpawnPFX(Match3PFXType.Swipe, new Vector2(from.X + to.X, -(from.Y + to.Y)) * 0.5f, isHorizontal ? 0 : 90);
    }

    /// <summary>A burst in the tile's colour. A match that creates a bomb has its own effect.</summary>
    public void SpawnTileMatchPFX(Tile tile, TileMatch? match = null)
    {
        if (Board is { } board && match is not { MatchWillSpawnBooster: true }) SpawnFor(tile, tileMatchPfxRecycler, board);
    }

    /// <summary>Shows where a match creates a bomb.</summary>
    public void SpawnTileMatchBoosterSpawnPFX(Tile tile)
    {
        if (Board is { } board) SpawnFor(tile, tileMatchBoosterPfxRecycler, board);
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

/// <summary>The particle effects of the board.</summary>
public enum Match3PFXType
{
    Bomb = 0,
    HomingBomb = 1,
    LargeBomb = 2,
    Rocket = 3,
    HomingBombInitialBlast = 4,
    Swipe = 10,
}

/// <summary>Gives particles the colour of the piece they come from.</summary>
public sealed class TileColourParticles : Component
{
    [Authored] Dictionary<TileColour, Color> colours = [];
    [Authored] List<ParticleSystem> systems = [];

    /// <summary>Colours particles emitted from now on. Colours without an entry are white.</summary>
    public void Show(TileColour tileColour)
    {
        var colour = colours.TryGetValue(tileColour, out var found) ? found : Color.White;
        foreach (var system in systems) system.StartColor = colour;
    }
}
