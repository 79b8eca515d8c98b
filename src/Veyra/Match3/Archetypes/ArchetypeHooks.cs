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
        return hooks;
    }
}

/// <summary>The hooks that the board offers every piece again and again.</summary>
[Flags]
enum PieceHooks : byte
{
    None = 0,
    Tick = 1,
    Turn = 2,
    Rest = 4,
    RestAfterMove = 8,
    RestAfterMoveLate = 16,
    All = 31,
}
