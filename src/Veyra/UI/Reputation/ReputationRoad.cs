using Veyra.Core;
using Veyra.TaskSystem;

namespace Veyra.UI;

/// <summary>
/// The layout of the street of ranks: a sign where a room begins, and a lamp for each rank that unlocks a task. It ends with the
/// sign of the first room that is still far off.
/// </summary>
public sealed class ReputationRoad
{
    /// <param name="Rank">The rank that the lamp stands for; for a sign, that of its room's first lamp.</param>
    /// <param name="Task">The first task of that rank.</param>
    public readonly record struct Stop(float X, int Rank, TaskNode Task, bool IsSign);

    readonly List<Stop> stops = [];

    public ReputationRoad(
        NarrativeSettings ranks, IReadOnlyList<TaskNode> tasks, int reputation, float lampSeparation, float signSeparation)
    {
        Rank = ranks.GetRankFromReputation(reputation);
        float x = -signSeparation;
        for (int rank = 1; rank <= ranks.ReputationRanks.Count && !EndsLocked; rank++)
        {
            if (tasks.FirstOrDefault(task => task.CurrencyCost == rank) is not { } task) continue;
            bool beginsRoom = stops.Count == 0 || stops[^1].Task.roomID != task.roomID;
            if (beginsRoom)
            {
                stops.Add(new(x += signSeparation, rank, task, IsSign: true));
                EndsLocked = Rank < rank - 1;
            }
            if (!EndsLocked) stops.Add(new(x += beginsRoom ? signSeparation : lampSeparation, rank, task, IsSign: false));
        }

        float from = stops.FindLast(stop => !stop.IsSign && stop.Rank <= Rank).X;
        int next = stops.FindIndex(stop => !stop.IsSign && stop.Rank == Rank + 1);
        int low = ranks.GetReputationFromRank(Rank), high = ranks.GetReputationFromRank(Rank + 1);
        ToGo = next < 0 ? null : high - reputation;
        PlayerX = next < 0 ? from : float.Lerp(from, stops[next].X, (float)(reputation - low) / (high - low));
    }

    public IReadOnlyList<Stop> Stops => stops;

    public int Rank { get; }

    public float PlayerX { get; }

    /// <summary>The reputation still needed for the next rank; null if that has no lamp.</summary>
    public int? ToGo { get; }

    /// <summary>Whether its last stop is the sign of a locked room.</summary>
    public bool EndsLocked { get; }
}
