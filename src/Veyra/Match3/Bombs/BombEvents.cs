using Larkspur.Events;
using Larkspur.Utilities;
using Veyra.Events;

namespace Veyra.Match3;

/// <summary>Fires the event records of bombs.</summary>
static class BombEvents
{
    /// <summary>What such a record says of bombs on boards that nobody sees.</summary>
    public static bool InvokedByHint(BoardState boardState) => !boardState.Animation.BoardView.AnimationsEnabled;

    /// <remarks>A copied board fires only the records that say where they come from.</remarks>
    public static void FireEventWhenMainThread<T>(Tile sender, T record, BoardState boardState) where T : struct
    {
        if (ThreadUtilities.IsEngineMainThread && (record is IBoosterEvent || !boardState.IsCopy)) EventManager.Fire(sender, record);
    }
}
