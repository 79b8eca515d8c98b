using System.Numerics;
using Larkspur.GameFramework;
using Larkspur.Utilities;
using Larkspur.Widgets;

namespace Veyra.Match3;

/// <summary>Everything that flashes, flies and sparkles over a board, taken from pools that serve all levels.</summary>
[DependsOn(typeof(Match3Service))]
public sealed partial class Match3EffectsService : BaseBehaviour, IServiceStandard, ICoinEffects
{
    Match3Service match3Service = null!;
    Transform effectsContainer = null!;
    SceneObjectRecycler spriteMaskRecycler = null!;
    SceneObject? tileSelectionIndicator;

    /// <exception cref="InvalidOperationException">There is none yet.</exception>
    public ViewLibrary ViewLibrary => match3Service.OrNull()?.ViewLibrary ?? throw new InvalidOperationException("Service has not been initialised");

    public Sprite Background => ViewLibrary.Match3Background;

    public void InitEssentials()
    {
        effectsContainer = new SceneObject("Effects Container", Object).Transform;
        spriteMaskRecycler = new(ViewLibrary.SpriteMaskTemplate, effectsContainer);
        tileSelectionIndicator = ViewLibrary.TileSelectionIndicator.Instantiate(effectsContainer.Object);
        SetTileSelectionIndicator(false);
    }

    public void InitFinal() { }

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

    /// <summary>Takes everything back when a level ends.</summary>
    public void ClearAllEffects() => ReleaseAllRecyclerObjects(false);

    /// <summary>Destroys what the level has left. The pools fill up again in the next one.</summary>
    public void CleanupEffects()
    {
        ReleaseAllRecyclerObjects(true);
        SetTileSelectionIndicator(false);
    }

    public void ReleaseAllRecyclerObjects(bool _destroyAll) => ReleaseAllSpriteMasks(_destroyAll);

    public void ReleaseAllFromRecycler(SceneObjectRecycler? _recycler, bool _destroyAll)
    {
        if (_destroyAll) _recycler?.DestroyAll();
        else _recycler?.ReleaseAll();
    }
}
