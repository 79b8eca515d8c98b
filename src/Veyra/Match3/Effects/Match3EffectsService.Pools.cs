using Larkspur.Widgets;

namespace Veyra.Match3;

// Each kind of effect has a pool of its own, without a limit. A level's end empties them.
partial class Match3EffectsService
{
    /// <summary>All of those below.</summary>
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

    /// <summary>Takes everything back as soon as a level ends.</summary>
    public void ClearAllEffects()
    {
        ReleaseAllRecyclerObjects(false);
        cashParticleSystem.Clear();
        goalFlyoutCount = 0;
        ShowCharacterCancellationSource?.Cancel();
        ShowCharacterCancellationSource = null;
        ReturnCharacter();
    }

    /// <summary>Destroys what the level has left. The pools fill up again in the next one.</summary>
    public void CleanupEffects()
    {
        ReleaseAllRecyclerObjects(true);
        for (int i = effectsContainer.ChildCount - 1; i >= 0; i--) Destroy(effectsContainer.GetChild(i).Object);
        SetTileSelectionIndicator(false);
    }

    public void ReleaseAllRecyclerObjects(bool _destroyAll)
    {
        foreach (var recycler in pools) ReleaseAllFromRecycler(recycler, _destroyAll);
    }

    public void ReleaseAllFromRecycler(SceneObjectRecycler? _recycler, bool _destroyAll)
    {
        if (_destroyAll) _recycler?.DestroyAll();
        else _recycler?.ReleaseAll();
    }
}
