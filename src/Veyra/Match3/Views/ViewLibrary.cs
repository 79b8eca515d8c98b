namespace Veyra.Match3;

/// <summary>
/// Connects the board's rules with its visuals: the view of each kind of piece, the icons, and the templates of all effects.
/// </summary>
public sealed class ViewLibrary : SettingsAsset, IStaplerTimings
{
    [Authored] List<ArchetypePair> archetypePairs = [];
    [Authored] List<TileColourIcon> colourIcons = [];
    [Authored] List<ArchetypeIcon> icons = [];
    [Authored] SceneObject? tileSelectionIndicator;
    [Authored] SceneObject? homingBombTemplate;
    [Authored] SceneObject? rainbowBombTemplate;
    [Authored] SceneObject? rainbowReplaceTemplate;
    [Authored] SceneObject? rainbowTargetLineTemplate;
    [Authored] SceneObject? cashPFXTemplate;
    [Authored] SceneObject? duelRocketLaunchTemplate;
    [Authored] SceneObject? quadRocketLaunchTemplate;
    [Authored] SceneObject? boosterCombineTemplate;
    [Authored] SceneObject? tileMatchPfx;
    [Authored] SceneObject? tileMatchBoosterPfx;
    [Authored] SceneObject? colourGemTemplate;
    [Authored] SceneObject? spriteMaskTemplate;
    [Authored] List<PFXTemplates> pfxTemplates = [];
    [Authored] AnimationSettings? animationSettings;
    [Authored] WallView? wallView;
    [Authored] Sprite? match3Background;

    /// <summary>Without it, all levels have the background above.</summary>
    [Authored] LevelBackgrounds? levelBackgrounds;

    /// <summary>The pictures of <see cref="BoardSigns"/>, all drawn pointing down.</summary>
    public Sprite? ExitSign, GravitySign, BeltSign;

    /// <summary>The stapler booster's steps, in seconds.</summary>
    public float StaplerMoveToTargetTime { get; set; } = 0.3f;
    public float StaplerPauseAboveTargetTime { get; set; } = 0.3f;
    public float StaplerSnapToTargetTime { get; set; } = 0.083f;
    public float StaperWaitAfterSnapTime { get; set; } = 0.3f;
    public float StaperResetTime { get; set; } = 0.5f;

    readonly Dictionary<BaseArchetype, BaseViewArchetype> archetypeLookup = [];
    readonly Dictionary<BaseArchetype, Sprite?> archetypeIconLookup = [];
    Dictionary<Match3PFXType, SceneObject?>? pfxTemplatesLookup;

    /// <summary>Marks the selected tile when tiles are swapped by tapping.</summary>
    public SceneObject TileSelectionIndicator =>
        Require(tileSelectionIndicator, "No tile selection indicator has been set on view library");
    public SceneObject HomingBombTemplate => Require(homingBombTemplate, "No homing bomb template has been set on view library");
    public SceneObject RainbowBombTemplate => Require(rainbowBombTemplate, "No rainbow bomb template has been set on view library");
    public SceneObject RainbowReplaceTemplate =>
        Require(rainbowReplaceTemplate, "No rainbow replace template has been set on view library");
    public SceneObject RainbowTargetLineTemplate =>
        Require(rainbowTargetLineTemplate, "No rainbow target line template has been set on view library");
    public SceneObject CashPFXTemplate => Require(cashPFXTemplate, "No Cash PFX template has been set on view library");
    public SceneObject DuelRocketLaunchTemplate =>
        Require(duelRocketLaunchTemplate, "No duel rocket launch template has been set on view library");
    public SceneObject QuadRocketLaunchTemplate =>
        Require(quadRocketLaunchTemplate, "No quad rocket launch template has been set on view library");
    public SceneObject BoosterCombineTemplate =>
        Require(boosterCombineTemplate, "No booster combine template has been set on view library");
    public SceneObject TileMatchPfx => Require(tileMatchPfx, "No tile match pfx template has been set on view library");
    public SceneObject TileMatchBoosterPfx =>
        Require(tileMatchBoosterPfx, "No tile match booster pfx template has been set on view library");
    public SceneObject ColourGemTemplate => Require(colourGemTemplate, "No colour gem template has been set on view library");

    /// <summary>Hides tiles that wait outside the board to fall in.</summary>
    public SceneObject SpriteMaskTemplate => Require(spriteMaskTemplate, "No sprite mask template has been set on view library");
    public AnimationSettings AnimationSettings => Require(animationSettings, "Animation settings have not been set on view library");
    public WallView WallView => Require(wallView, "Wall view has not been set on view library");
    public Sprite Match3Background => Require(match3Background, "Match3 background has not been set on view library");

    public Sprite GetBackground(int level, Match3Level.Match3LevelDifficulty difficulty) =>
        levelBackgrounds.OrNull()?.Find(level, difficulty).OrNull() ?? Match3Background;

    public IReadOnlyList<ArchetypePair> AllArchetypesPairs => archetypePairs;

    public IEnumerable<BaseTileViewArchetype> AllTileViewArchetypes =>
        archetypePairs.Select(pair => pair.ViewArchetype).OfType<BaseTileViewArchetype>().Distinct();

    /// <summary>The view of a kind of piece; null if it has none.</summary>
    public BaseViewArchetype? GetViewArchetype(BaseArchetype archetype)
    {
        if (archetypeLookup.Count == 0) FillArchetypeLookup();
        return archetypeLookup.GetValueOrDefault(archetype);
    }

    public SceneObject GetPFXTemplate(Match3PFXType type)
    {
        pfxTemplatesLookup ??= pfxTemplates.ToDictionary(entry => entry.Type, entry => entry.Template);
        return Require(pfxTemplatesLookup.GetValueOrDefault(type), $"No PFX set on View library for match3 pfx type: {type}");
    }

    public Sprite GetColourTileIcon(TileColour colour) =>
        Require(colourIcons.Find(entry => entry.Colour == colour).Icon, $"No icon set for tile colour: {colour}");

    /// <exception cref="InvalidOperationException">The kind has no entry. One with an empty icon gives null.</exception>
    public Sprite? GetArchetypeIcon(BaseArchetype archetype)
    {
        if (archetypeIconLookup.Count == 0)
            foreach (var entry in icons)
                if (entry.Archetype != null) archetypeIconLookup[entry.Archetype] = entry.Icon;
        return archetypeIconLookup.TryGetValue(archetype, out var icon)
            ? icon
            : throw new InvalidOperationException($"No icon set for archetype: {archetype}");
    }

    /// <exception cref="InvalidOperationException">A pair is incomplete.</exception>
    public void Validate()
    {
        foreach (var pair in archetypePairs)
            if (pair.GameplayArchetype == null || pair.ViewArchetype == null)
                throw new InvalidOperationException("View Library achetype pair is missing value!");
    }

    void FillArchetypeLookup()
    {
        foreach (var pair in archetypePairs)
        {
            var archetype = Require(pair.GameplayArchetype, "Gameplay archetype is null in archetype pair");
            var view = Require(pair.ViewArchetype, "View archetype is null in archetype pair");
            if (!archetypeLookup.TryAdd(archetype, view))
                throw new InvalidOperationException($"Duplicate gameplay archetype defined for: {archetype}");
        }
    }

    static T Require<T>(T? entry, string message) where T : EngineObject =>
        entry != null ? entry : throw new InvalidOperationException(message);

    public struct ArchetypeIcon
    {
        public BaseArchetype? Archetype;
        public Sprite? Icon;
    }

    /// <summary>A kind of piece, and its view.</summary>
    public struct ArchetypePair
    {
        public BaseArchetype? GameplayArchetype;
        public BaseViewArchetype? ViewArchetype;
    }

    public struct PFXTemplates
    {
        public Match3PFXType Type;
        public SceneObject? Template;
    }

    public struct TileColourIcon
    {
        public TileColour Colour;
        public Sprite? Icon;
    }

    /// <summary>Updates even the views that this board won't use: they would otherwise keep their last board in memory.</summary>
    public void HandOver(Transform boardContainer, BoardUI boardUI, BoardController boardController)
    {
        foreach (var view in archetypeLookup.Values) view.InitSettings(boardContainer, boardUI, boardController);
    }
}

/// <summary>Finds kinds of pieces without a view, and goals without an icon.</summary>
sealed class ViewLibraryCheck : IContentCheck
{
    public IEnumerable<ContentException> Check()
    {
        foreach (var library in ContentCheck.FindAll<ViewLibrary>())
        {
            var shown = library.AllArchetypesPairs.Select(pair => pair.GameplayArchetype).ToHashSet();
            foreach (var kind in ContentCheck.FindAll<BaseArchetype>())
                if (!shown.Contains(kind))
                    yield return ContentCheck.FaultOf(kind, $"Nothing draws {kind.Name}: pair it with a view in {library.Address}.");
            foreach (var level in ContentCheck.FindAll<Match3Level>())
                foreach (var kind in level.Goals.SelectMany(KindsOf).Distinct())
                    if (!HasIcon(library, kind))
                        yield return ContentCheck.FaultOf(kind,
                            $"{level.Name} asks for {kind.Name}, which has no icon: add one in {library.Address}.");
        }
    }

    static IEnumerable<BaseArchetype> KindsOf(Goal? goal) => goal switch
    {
        CollectTiles_Goal tiles => tiles.Targets.Select(target => target.TileArchetype).OfType<BaseArchetype>(),
        CollectCells_Goal cells => cells.Targets.Select(target => target.CellArchetype).OfType<BaseArchetype>(),
        _ => [],
    };

    static bool HasIcon(ViewLibrary library, BaseArchetype kind)
    {
        try { return library.GetArchetypeIcon(kind) != null; }
        catch (InvalidOperationException) { return false; }
    }
}
