using Newtonsoft.Json;
using Veyra.Core;
using Veyra.DailyGoals;

namespace Veyra.Server;

/// <summary>A small job for the player, such as winning three levels.</summary>
[JsonObject(MemberSerialization.OptIn)]
public sealed class Goal
{
    /// <summary>Tells its generator all about it, as in "earn_CN_250".</summary>
    [JsonProperty] public string Id { get; set; } = "";

    /// <summary>What is still to do; 0 when it is done.</summary>
    [JsonProperty] public int Amt { get; set; }

    /// <summary>Null until the service has found it.</summary>
    public GoalGenerator? GoalGenerator { get; set; }

    /// <summary>Ends the counting; null while nothing is counted.</summary>
    internal Action? StopListening { get; set; }

    internal bool IsDaily => GoalGenerator is { Settings.ResetsDaily: true };
}

/// <summary>
/// The player's goals, and how far they have filled the bar of prizes. Points and completions are the server's to change.
/// </summary>
[JsonObject(MemberSerialization.OptIn)]
public sealed class GoalData : SafeSaveObject
{
    public override string ObjectId => SaveKeys.Goals;
    public override UserDataStorageType StorageType => UserDataStorageType.SmallAndFast;

    [JsonProperty] public int Points { get; set; }

    /// <summary>How often the bar was filled.</summary>
    [JsonProperty] public int Completions { get; set; }

    /// <summary>The prize at each step of the bar; ask <see cref="GetGoalRewards"/>.</summary>
    [JsonProperty] public List<string> Rewards { get; set; } = [];

    [JsonProperty] public List<Goal> Goals { get; set; } = [];

    /// <summary>The server's date on which the daily goals were drawn.</summary>
    [JsonProperty] public DateTime GoalDate { get; set; }

    public IEnumerable<Goal> DailyGoals => Goals.Where(goal => goal.IsDaily);

    static GoalSettings Settings => VeyraServerSettings.Settings.GoalSettings;

    /// <summary>Draws the prizes where that is still to do. The server and every device draw the same.</summary>
    public List<string> GetGoalRewards()
    {
        if (Rewards.Count == Settings.Prizes.Count) return Rewards;
        Rewards.Clear();
        uint state = Advance(unchecked((uint)Completions + 1));
        foreach (var step in Settings.Prizes)
        {
            state = Advance(state);
            Rewards.Add(step.Prizes[(ulong)state * (ulong)step.Prizes.Length >> 32].Trim());
        }
        return Rewards;
    }

    /// <summary>The last step asks for the full bar, whatever its own points.</summary>
    public bool PrizeUnlocked(int prizeIndex)
    {
        var steps = Settings.Prizes;
        if (prizeIndex < 0 || prizeIndex >= steps.Count) return false;
        return Points >= (prizeIndex == steps.Count - 1 ? Settings.MaxGoalPoints : steps[prizeIndex].PointsToWin);
    }

    public void ClearDailyGoals() => Goals.RemoveAll(goal => goal.IsDaily);

    static uint Advance(uint state)
    {
        state ^= state << 13;
        state ^= state >> 17;
        return state ^ state << 5;
    }
}
