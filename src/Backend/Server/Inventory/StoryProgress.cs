namespace Backend.Server;

/// <summary>
/// How far a player has got in the stories, as far as the server can tell. The game claims a story's rewards before the server can see the
/// progress behind them, so they are paid from allowances: what the story offers so far, less what was already paid.
/// </summary>
static class StoryProgress
{
    const string TaskClaim = "task:";

    public static List<string> StartedTasks(Call call) => call.Claims.After(TaskClaim);

    public static bool HasStarted(Call call, string taskId) => call.Claims.Has(TaskClaim + taskId);

    public static void Start(Call call, string taskId) => call.Claims.TryMake(TaskClaim + taskId);

    public static bool HasBegun(Call call, int chapter) => StartedTasks(call).Any(
        id => call.Content.Story.Tasks.GetValueOrDefault(id) is { IsDecoration: false } task && task.Chapter == chapter);

    /// <summary>The main story's chapter in the last save.</summary>
    public static int MainChapter(SavedObjects saves) => saves.Open(SaveKey.Narrative).Json.Int("StoryChapter");

    public static int Rank(Call call) => call.Settings.NarrativeSettings.ReputationRanks.Count(start => start <= call.Core.Reputation);

    /// <summary>Accepts what belongs to a story's chapters, up to one beyond the highest with a started task.</summary>
    public static Func<StoryFact, bool> WithinReach(Call call)
    {
        if (call.IsDeveloper) return _ => true;
        var started = StartedTasks(call).Select(call.Content.Story.Tasks.GetValueOrDefault).OfType<TaskFact>();
        var highest = started.GroupBy(task => task.Story).ToDictionary(story => story.Key, story => story.Max(task => task.Chapter));
        int rank = Rank(call);
        return fact => fact is TaskFact { IsDecoration: true } decoration
            ? decoration.Cost <= rank
            : fact.Chapter <= highest.GetValueOrDefault(fact.Story, -1) + 1;
    }

    /// <summary>Pays the rewards of tasks and chapters.</summary>
    public static void PayProgress(Call call, IEnumerable<Arguments> rewards)
    {
        var offers = Offers(call, [.. call.Content.Story.Tasks.Values, .. call.Content.Story.Chapters.Values]);
        foreach (var reward in rewards.Select(Reward.From).ToList()) Pay(call, "progress", offers, reward);
    }

    /// <summary>Pays the fee for a case. A retrial pays only what a better verdict earns beyond the fee already paid.</summary>
    /// <param name="caseId">Null if the game doesn't say.</param>
    public static void PayCourt(Call call, Arguments reward, string? caseId)
    {
        var (fee, offers) = (Reward.From(reward), Offers(call, call.Content.Story.Verdicts.Values));
        if (caseId == null)
        {
            Pay(call, "court", offers, fee);
            return;
        }
        string claim = $"case:{caseId}:{fee.Id}";
        long had = call.Claims.AmountOf(claim);
        int paid = Pay(call, "court", offers, fee with { Amount = (int)Math.Max(0, fee.Amount - had) });
        if (paid > 0) call.Claims.Add(claim, paid);
    }

    static List<StoryFact> Offers(Call call, IEnumerable<StoryFact> facts) => [.. facts.Where(WithinReach(call))];

    /// <returns>How much the allowance covered.</returns>
    static int Pay(Call call, string allowance, List<StoryFact> offers, Reward reward)
    {
        if (reward.Amount == 0 || reward.GrantedId is not { } id) return 0;
        string claim = $"allowance:{allowance}:{id}";
        long left = offers.Sum(fact => (long)fact.Pays.GetValueOrDefault(id)) - call.Claims.AmountOf(claim);
        int paid = call.IsDeveloper ? reward.Amount : (int)Math.Clamp(left, 0, reward.Amount);
        if (paid < reward.Amount) call.Warn($"asked for {reward.Amount} {id}; the {allowance} allowance had {paid} left.");
        if (paid == 0) return 0;
        call.Inventory.Grant(id, paid);
        call.Claims.Add(claim, paid);
        return paid;
    }
}
