namespace Veyra.Match3;

public sealed partial class BoardState
{
    /// <summary>Changes that the view is still leading up to, oldest first. They hold the board from rest.</summary>
    readonly List<PendingChange> pendingChanges = [];

    /// <summary>Makes a change as soon as the view has shown a tile's request; at once where nobody looks.</summary>
    /// <remarks>The change belongs to the board: it comes even when the tile has left by then.</remarks>
    public void MakeAfter(TileAnimationEvent _request, PendingChange _change)
    {
        pendingChanges.Add(_change);
        _request.Tile.RunAnimation(_request, (_, board) => board.MakePending(_change), this);
    }

    /// <summary>Makes a change when something has ended that no tile stands for; at once when it has already.</summary>
    /// <returns>Ends when the change is made.</returns>
    public async Task MakeWhenEnded(Task _shown, PendingChange _change)
    {
        pendingChanges.Add(_change);
        if (_shown.IsCompletedSuccessfully)
        {
            MakePending(_change);
            return;
        }
        try { await _shown; }
        finally
        {
            MakePending(_change);
            // Something may match or fall now.
            ForceBoardTickBeforeRest();
        }
    }

    /// <summary>Makes a change after a pause in game time; at once where nobody looks.</summary>
    public void MakeAfterPause(float _seconds, PendingChange _change) =>
        MakeWhenEnded(FiresEvents ? Animation.WaitDelay(_seconds) : Task.CompletedTask, _change).Forget();

    void MakePending(PendingChange change)
    {
        // The copy of a tile also hears of the end, but a copied board has changes of its own.
        if (!pendingChanges.Remove(change)) return;
        // A piece that is authored wrongly must not stop the others, nor hold the board for ever.
        try { change.Make(this); }
        catch (Exception error) { EngineLog.Exception(error, this); }
    }

    // All are translated before the first is made, which changes what the others would look for.
    void MakeCopiedChanges(BoardCopy copy)
    {
        if (copy.Source.pendingChanges.Count == 0) return;
        pendingChanges.AddRange(copy.Source.pendingChanges.Select(change => change.CopyFor(copy)));
        foreach (var change in pendingChanges.ToArray()) MakePending(change);
    }
}
