using Newtonsoft.Json;
using Veyra.Core;
using Veyra.DailyGoals;

namespace Veyra.Server;

/// <summary>A small job for the player, such as winning three levels.</summary>
[JsonObject(MemberSerialization.OptIn)]
public sealed class Goal
{
    /// <summary>Contains everything that its generator needs to know, as in "earn_CN_250".</summary>
    [JsonProperty] public string Id { get; set; } = "";

    /// <summary>What is still to do; 0 when it is done.</summary>
    [JsonProperty] public int Amt { get; set; }

    /// <summary>Null until the service has found it.</summary>
    public GoalGenerator? GoalGenerator { get; set; }

    /// <summary>Stops counting progress; null while none is counted.</summary>
    internal Action? StopListening { get; set; }

    internal bool IsDaily => GoalGenerator is { Settings.ResetsDaily: true };
}

/// <summary>The player's goals, and how far they have filled the prize bar. Only the server changes points and completions.</summary>
[JsonObject(MemberSerialization.OptIn)]
public sealed class GoalData : SafeSaveObject
{
    public override string ObjectId => SaveKeys.Goals;
    public override UserDataStorageType StorageType => UserDataStorageType.SmallAndFast;

    [JsonProperty] public int Points { get; set; }

    /// <summary>How many times the bar has been filled.</summary>
    [JsonProperty] public int Completions { get; set; }

    /// <summary>The prize at each step of the bar; ask <see cref="GetGoalRewards"/>.</summary>
    [JsonProperty] public List<string> Rewards { get; set; } = [];

    [JsonProperty] public List<Goal> Goals { get; set; } = [];

    /// <summary>The server's date on which the daily goals were drawn.</summary>
    [JsonProperty] public DateTime GoalDate { get; set; }

    public IEnumerable<Goal> DailyGoals => Goals.Where(goal => goal.IsDaily);

    static GoalSettings Settings => VeyraServerSettings.Settings.GoalSettings;

    /// <summary>Draws the prizes if necessary. The server and every device draw the same ones.</summary>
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

    /// <summary>The last step requires the full bar, whatever its own points.</summary>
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
