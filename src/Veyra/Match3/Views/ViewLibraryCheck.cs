namespace Veyra.Match3;

/// <summary>Finds kinds of pieces that nothing draws, and goals without a picture.</summary>
sealed class ViewLibraryCheck : IContentCheck
{
    public IEnumerable<ContentException> Check()
    {
        foreach (var library in ContentCheck.FindAll<ViewLibrary>())
        {
            var shown = library.AllArchetypesPairs.Select(pair => pair.GameplayArchetype).ToHashSet();
            foreach (var kind in ContentCheck.FindAll<BaseArchetype>())
                if (!shown.Contains(kind)) yield return ContentCheck.FaultOf(kind, $"Nothing draws {kind.Name}: pair it with a view in {library.Address}.");
            foreach (var level in ContentCheck.FindAll<Match3Level>())
                foreach (var kind in level.Goals.SelectMany(KindsOf).Distinct())
                    if (!HasIcon(library, kind)) yield return ContentCheck.FaultOf(kind, $"{level.Name} asks for {kind.Name}, which has no icon: add one in {library.Address}.");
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
