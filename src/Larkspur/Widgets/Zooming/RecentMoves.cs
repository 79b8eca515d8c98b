using System.Numerics;

namespace Larkspur.Widgets;

/// <summary>The last ten movements of a gesture, from which it glides on. Only those since the ring last came round count.</summary>
sealed class RecentMoves
{
    readonly Vector3[] moves = new Vector3[10];
    int saved;

    public void Add(Vector3 move)
    {
        moves[saved] = move;
        saved = (saved + 1) % moves.Length;
    }

    public Vector3 Average
    {
        get
        {
            var sum = Vector3.Zero;
            for (int i = 0; i < saved; i++) sum += moves[i];
            return saved == 0 ? default : sum / saved;
        }
    }

    public void Clear() => saved = 0;
}
