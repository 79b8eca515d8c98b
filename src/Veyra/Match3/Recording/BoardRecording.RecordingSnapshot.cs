namespace Veyra.Match3;

partial class BoardRecording
{
    /// <summary>The board at one moment, with the move that is about to be made from it, if any.</summary>
    public sealed class RecordingSnapshot
    {
        public string boardLayout = "";
        public int boardLayoutHash;
        public AIMove? move;

        public override string ToString() => move is { } made ? $"{boardLayout} - {made}" : boardLayout;
    }
}
