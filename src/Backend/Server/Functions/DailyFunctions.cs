using Newtonsoft.Json.Linq;

namespace Backend.Server;

/// <summary>Pays the next daily reward. Missing a day loses nothing.</summary>
sealed class ClaimDailyReward : CloudFunction
{
    static readonly int[] milestoneDays = [7, 14, 21, 30];

    public static JObject StateOf(Call call) => call.Saves.Open(SaveKey.SecondaryData).Json.Child("DailyReward");

    public override Answer Run(Call call, Arguments args)
    {
        var (state, isDoubled) = (StateOf(call), args.Flag("doubleRewards"));
        bool isDue = call.HasWaited(state.Time("LastRewardClaimedUTC"), TimeSpan.FromDays(1));
        if (isDue && FindNext(call, state.Int("NextRewardIndex")) is { } next) Claim(call, state, next, isDoubled);
        return Parts.SecondaryData | Parts.Inventory;
    }

    static int? FindNext(Call call, int first)
    {
        var rewards = call.Settings.DailyRewardSettings.Rewards;
        if (first < 0 || first >= rewards.Count) first = 0;
        for (int step = 0; step < rewards.Count; step++)
            if ((first + step) % rewards.Count is var index && CanReceive(call, rewards[index])) return index;
        return null;
    }

    static bool CanReceive(Call call, Reward reward) => reward.Type switch
    {
        RewardType.Currency => reward is { Amount: > 0, Id: Currency.Coins or Currency.Credits },
        RewardType.Item => call.Content.Catalogue.Find(reward.Id) is { } item && (item.IsStackable || !call.Inventory.Owns(reward.Id)),
        _ => false,
    };

    static void Claim(Call call, JObject state, int index, bool isDoubled)
    {
        var settings = call.Settings.DailyRewardSettings;
        var (reward, day) = (settings.Rewards[index], state.Int("DayAmt") + 1);
        reward.Grant(call.Inventory, isDoubled ? 2 : 1);
        settings.MilestoneRewards.ElementAtOrDefault(Array.IndexOf(milestoneDays, day))?.Grant(call.Inventory);

        JArray claimed = [.. state.List("ClaimedRewards"), new JObject { ["Type"] = (int)reward.Type, ["Id"] = reward.Id }];
        bool isLastDay = day >= milestoneDays[^1];
        state["LastRewardClaimedUTC"] = call.Now.ToIso();
        state["NextRewardIndex"] = (index + 1) % settings.Rewards.Count;
        state["ClaimedRewards"] = isLastDay || claimed.Count >= settings.Rewards.Count ? [] : claimed;
        state["DayAmt"] = isLastDay ? 0 : day;
    }
}

/// <summary>The store's gift. A watched advertisement can't be proved: the server trusts the game, but pays only so often.</summary>
sealed class ClaimStoreDailyReward : CloudFunction
{
    static readonly TimeSpan freeWait = TimeSpan.FromHours(22.5);

    public override Answer Run(Call call, Arguments args)
    {
        var (state, settings) = (ClaimDailyReward.StateOf(call), call.Settings.DailyRewardSettings);
        var (last, wait) = args.Flag("watchedAd")
            ? ("LastAdUTC", TimeSpan.FromMinutes(settings.StoreRewardAdRechargeTime))
            : ("LastStoreRewardUTC", freeWait);
        if (call.HasWaited(state.Time(last), wait))
        {
            call.Inventory.Grant(Currency.Credits, settings.InStoreDailyRewardAmount);
            state[last] = call.Now.ToIso();
        }
        return Parts.SecondaryData | Parts.Inventory;
    }
}

/// <summary>The server trusts the game on whether a goal is finished, but not on what it pays, or how often.</summary>
sealed class ClaimGoals : CloudFunction
{
    /// <summary>The story may get past these goals without counting them, so they needn't be finished. Each pays once.</summary>
    const string StoryCategory = "NarrativeSpecific";

    public override bool RemembersRequests => true;

    /// <summary>The prize for each step of a round. The game draws the same ones, to show them.</summary>
    public static IEnumerable<string> DrawPrizes(List<GoalPrize> steps, int completions)
    {
        uint state = Advance(unchecked((uint)completions + 1));
        foreach (var step in steps)
        {
            state = Advance(state);
            yield return step.Prizes[(int)((ulong)state * (ulong)step.Prizes.Count >> 32)].Trim();
        }

        static uint Advance(uint state)
        {
            state ^= state << 13;
            state ^= state >> 17;
            return state ^ (state << 5);
        }
    }

    public override Answer Run(Call call, Arguments args)
    {
        var (goals, paid) = (call.Saves.Open(SaveKey.Goals).Json, new JArray());
        foreach (var (id, address) in args.Objects("goals").Select(goal => (goal.Text("id"), goal.Text("generatorId"))).Distinct())
        {
            if (call.Settings.GoalSettings.Generators.Find(one => one.Address == address) is not { Settings: var terms }) continue;
            var stored = goals.List("Goals").OfType<JObject>().FirstOrDefault(goal => goal.Text("Id") == id);
            bool isStory = terms.Category == StoryCategory;
            if (stored == null || (stored.Int("Amt") > 0 && !isStory)) continue;
            bool isDue = isStory ? TakeStory(call, id, stored)
                : terms.ResetsDaily ? TakeDaily(call, terms.Category, stored, goals.Time("GoalDate").Date)
                : TakeStanding(call, address, stored);
            if (!isDue) continue;
            Pay(call, goals, terms);
            paid.Add(id);
        }
        return new(Parts.GoalData | Parts.Inventory, new JObject { ["paid"] = paid });
    }

    /// <summary>A category pays once for each day's list. Yesterday's list still counts until the game draws a new one.</summary>
    static bool TakeDaily(Call call, string category, JObject stored, DateTime drawn)
    {
        stored.Remove();
        var (claim, today) = ($"daily goal:{category}", call.Now.Date);
        var day = drawn < today ? today.AddDays(-1) : today;
        if (call.Claims.Find(claim) is { Made: var last } && last >= day && last <= today) return false;
        call.Claims.Set(claim, new(1, day));
        return true;
    }

    /// <summary>Once its generator has paid its daily share, a goal stays in the list and can be claimed tomorrow.</summary>
    static bool TakeStanding(Call call, string address, JObject stored)
    {
        string claim = $"standing goal:{address}";
        long today = call.Claims.Find(claim) is { } last && last.Made.Date == call.Now.Date ? last.Amount : 0;
        if (today >= call.Content.Rules.StandingGoalsPerDay) return false;
        stored.Remove();
        call.Claims.Set(claim, new(today + 1, call.Now));
        return true;
    }

    /// <summary>The id names a chapter and one of its tasks, as in "2_Task_2-4". An invented goal's task hasn't been started.</summary>
    static bool TakeStory(Call call, string id, JObject stored)
    {
        bool isReached = call.Content.Story.Tasks.Any(
            task => id == $"{task.Value.Chapter}_{task.Key}" && StoryProgress.HasStarted(call, task.Key));
        if (isReached) stored.Remove();
        return isReached && call.Claims.TryMake($"story goal:{id}");
    }

    static void Pay(Call call, JObject goals, GoalTerms terms)
    {
        call.Inventory.Grant(Currency.Coins, terms.RewardCash);
        call.Inventory.Grant(Currency.Credits, terms.RewardCredits);

        var (settings, round) = (call.Settings.GoalSettings, goals.Int("Completions"));
        int before = goals.Int("Points"), after = before + terms.RewardGoalPoints;
        foreach (var (step, prize) in DrawPrizes(settings.Prizes, round).Index())
        {
            int needed = step == settings.Prizes.Count - 1 ? settings.MaxGoalPoints : settings.Prizes[step].PointsToWin;
            if (before < needed && needed <= after) call.Inventory.Grant(prize);
        }
        (goals["Points"], goals["Completions"]) = after >= settings.MaxGoalPoints ? (0, round + 1) : (after, round);
    }
}
