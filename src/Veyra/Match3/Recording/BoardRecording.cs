using System.Text;

namespace Veyra.Match3;

/// <summary>
/// A human-readable log of one board's play: the layout before every move and after every tick that changed it, starting with the
/// first move.
/// </summary>
public sealed class BoardRecording(Match3Level level, uint seed, bool recordTileIds)
{
    readonly Match3Level level = level;

    /// <summary>Whether layouts distinguish tiles of the same kind.</summary>
    readonly bool recordTileIds = recordTileIds;

    readonly List<RecordingSnapshot> recording = [];

    /// <summary>The result; in progress until set.</summary>
    public Match3GameState FinalGameState { get; set; }

    public LoseReason LoseReason { get; set; }

    public uint Seed { get; } = seed;

    /// <summary>0 when nothing is recorded.</summary>
    public int LastBoardLayoutHash => recording.Count > 0 ? recording[^1].boardLayoutHash : 0;

    public void RecordMove(BoardState state, AIMove move) => Add(state, move);

    /// <summary>Called after every tick; records the layout if it has changed.</summary>
    public void TakeSnapshop(BoardState state)
    {
        if (recording.Count > 0 && state.LayoutHashCode != LastBoardLayoutHash) Add(state, null);
    }

    /// <summary>Removes a swap that was undone.</summary>
    public void PopLastSnapshot()
    {
        if (recording.Count > 0) recording.RemoveAt(recording.Count - 1);
    }

    public override string ToString() => ToString(true);

    public string ToString(bool includeMetaData)
    {
        var text = new StringBuilder();
        if (includeMetaData)
        {
            string reason = FinalGameState == Match3GameState.GameLost ? $"({LoseReason})" : "";
            text.Append($"Level: {level.Name}\nSeed: {Seed}\nResult: {FinalGameState}{reason}\n");
        }
        return text.AppendJoin('\n', recording).ToString();
    }

    void Add(BoardState state, AIMove? move) => recording.Add(new RecordingSnapshot
    {
        boardLayout = state.GetLayoutString(recordTileIds),
        boardLayoutHash = state.LayoutHashCode,
        move = move,
    });

    /// <summary>The board at one moment, with the move about to be made, if any.</summary>
    public sealed class RecordingSnapshot
    {
        public string boardLayout = "";
        public int boardLayoutHash;
        public AIMove? move;

        public override string ToString() => move is { } made ? $"{boardLayout} - {made}" : boardLayout;
    }
}

/// <summary>Why a simulated game wasn't won.</summary>
public enum LoseReason
{
    None = 0,
    NoMovesOnBoardAfterShuffle = 1,
    UnableFindMove = 2,
    SurpassedMaxAllowedMoves = 3,
    Error = 4,
}
