using System.Collections.Concurrent;
using System.Reflection;

namespace Veyra.Match3;

/// <summary>
/// Knows which hooks the kinds of pieces have made their own. Most do nothing in most of them, and a board has a hundred pieces
/// and ticks sixty times a second, so it leaves those calls out.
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
        // One that doesn't derive from the typed bases answers every hook by itself.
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

/// <summary>The hooks that the board offers every piece again and again.</summary>
[Flags]
enum PieceHooks : ushort
{
    None = 0,
    Tick = 1,
    Turn = 2,
    Rest = 4,
    RestAfterMove = 8,
    RestAfterMoveLate = 16,
    /// <summary>A match beside it; for cells also one on their square.</summary>
    Match = 32,
    /// <summary>A tile has fallen into its square.</summary>
    Fill = 64,
    /// <summary>Each step of its fall, and the end.</summary>
    Fall = 128,
    /// <summary>Whether a tap does something.</summary>
    Tap = 256,
    /// <summary>With what it changes places.</summary>
    Swap = 512,
    All = 1023,
}
