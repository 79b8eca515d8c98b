using System.Collections.Concurrent;
using System.Reflection;

namespace Veyra.Match3;

/// <summary>
/// Knows which hooks each kind of piece overrides. Most kinds leave most hooks empty, and a board has a hundred pieces and ticks
/// sixty times a second, so it skips those calls.
/// </summary>
static class ArchetypeHooks
{
    static readonly ConcurrentDictionary<Type, PieceHooks> known = [];

    public static PieceHooks Of(ICellTileArchetype archetype) => known.GetOrAdd(archetype.GetType(), Find);

    static PieceHooks Find(Type kind)
    {
        var own = new HashSet<string>();
        for (var type = kind; type != null; type = type.BaseType)
        {
            if (type.IsGenericType && type.GetGenericTypeDefinition() is var definition
                && (definition == typeof(TileArchetype<>) || definition == typeof(CellArchetype<>))) return ToHooks(own);
            foreach (var method in type.GetMethods(
                BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly))
                own.Add(method.Name);
        }
        // A kind that doesn't derive from the typed base classes may use any hook.
        return PieceHooks.All;
    }

    static PieceHooks ToHooks(HashSet<string> own)
    {
        var hooks = PieceHooks.None;
        if (own.Contains("OnTileTick") || own.Contains("OnCellTick")) hooks |= PieceHooks.Tick;
        if (own.Contains("OnTileTurn") || own.Contains("OnTurn")) hooks |= PieceHooks.Turn;
        if (own.Contains("OnCellRest")) hooks |= PieceHooks.Rest;
        if (own.Contains("OnCellRestAfterMove")) hooks |= PieceHooks.RestAfterMove;
        if (own.Contains("OnCellRestAfterMoveLate")) hooks |= PieceHooks.RestAfterMoveLate;
        if (own.Overlaps(["OnCellMatched", "OnCellMatchedAdjacent", "OnTileMatchedAdjacent"])) hooks |= PieceHooks.Match;
        if (own.Contains("OnTileFall") || own.Contains("OnTileFallEnd")) hooks |= PieceHooks.Fall;
        if (own.Contains("OnCellFilled")) hooks |= PieceHooks.Fill;
        if (own.Contains("CanTapTile")) hooks |= PieceHooks.Tap;
        if (own.Contains("CanTileSwap")) hooks |= PieceHooks.Swap;
        return hooks;
    }
}

/// <summary>The hooks that the board calls again and again.</summary>
[Flags]
enum PieceHooks : ushort
{
    None = 0,
    Tick = 1,
    Turn = 2,
    Rest = 4,
    RestAfterMove = 8,
    RestAfterMoveLate = 16,
    /// <summary>A match beside the piece; for cells, also one on their square.</summary>
    Match = 32,
    /// <summary>A tile has fallen into its square.</summary>
    Fill = 64,
    /// <summary>Each step of its fall, and the end.</summary>
    Fall = 128,
    /// <summary>Whether it can be tapped.</summary>
    Tap = 256,
    /// <summary>What it can be swapped with.</summary>
    Swap = 512,
    All = 1023,
}
