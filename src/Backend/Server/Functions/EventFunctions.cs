using Newtonsoft.Json.Linq;

namespace Backend.Server;

/// <summary>Ends the event of the given kind if it is over, and starts all that can start. Nobody has to maintain a calendar.</summary>
sealed class UpdateEvents : CloudFunction
{
    /// <summary>A retry would find that the event has ended, and couldn't tell what was paid.</summary>
    public override bool RemembersRequests => true;

    public override Answer Run(Call call, Arguments args)
    {
        FutureDates.BringBackEvents(call);
        var paid = args.Has("tryEnd") ? new Chest(call, EventKind.Named(args, "tryEnd")).TryEnd() : [];
        foreach (var kind in EventKind.All) new Chest(call, kind).TryStart();
        return new(Parts.CoreData | Parts.Chests | Parts.Inventory, new JObject { ["paid"] = new JArray(paid) });
    }
}

sealed class ClaimEventRewards : CloudFunction
{
    public override Answer Run(Call call, Arguments args)
    {
        new Chest(call, EventKind.Named(args, "eventArchetype")).ClaimReached();
        return Parts.Chests | Parts.Inventory;
    }
}

/// <summary>Uses the item that a receipt left. It waits for the next pass unless one is running without its premium track.</summary>
sealed class ClaimPremiumSeasonPass : CloudFunction
{
    public const string Item = "vx_bundle_seasonpass_consumable";

    public override Answer Run(Call call, Arguments args)
    {
        var pass = new Chest(call, EventKind.SeasonPass);
        if (pass is { IsRunning: true, IsPremium: false } && call.Inventory.TryUseUp(Item)) pass.ActivatePremium();
        return Parts.Chests | Parts.Inventory;
    }
}

sealed class JoinCompetition : CloudFunction
{
    public override Answer Run(Call call, Arguments args)
    {
        if (Competition.IsUnlocked(call) && Competition.EntryOf(call) == null)
        {
            FutureDates.BringBackEvents(call);      // a week cut short by a wrong clock may continue
            if (Competition.EntryOf(call) == null) Competition.TryJoin(call);
        }
        var changed = Parts.CoreData | Parts.ChangedChests;
        return Competition.EntryOf(call) == null ? changed : changed | Parts.Leaderboard;
    }
}

sealed class GetCompetitionLeaderboard : CloudFunction
{
    public override Answer Run(Call call, Arguments args) => Parts.Leaderboard;
}

sealed class ClaimCompetitionRewards : CloudFunction
{
    public override Answer Run(Call call, Arguments args)
    {
        var entry = Competition.EntryOf(call);
        FutureDates.BringBackEvents(call);
        if (entry != null && entry == Competition.EntryOf(call))
        {
            Require(call.HasWaited(entry.Ends, TimeSpan.Zero), Reason.TooEarly, "The competition isn't over.");
            int rank = Competition.Rank(call, entry).FindIndex(entrant => entrant.Id == call.PlayerId);
            var tiers = call.Settings.ProgressionEventSettings.OfKind(LiveEvent.Competition).FirstOrDefault()?.ProgressionEventTiers;
            if (tiers?.Find(tier => tier.RequiredLevelPoints >= rank) is { } prize) call.Inventory.Grant(prize.BundleId);
            Competition.Leave(call, entry);
        }
        return Parts.CoreData | Parts.ChangedChests | Parts.Inventory;
    }
}

sealed class CompetitionModeAddBot : CloudFunction
{
    public override bool IsDebug => true;

    public override Answer Run(Call call, Arguments args)
    {
        var scores = args.Numbers("botScore");
        if (Competition.EntryOf(call) is { } entry)
            foreach (int score in scores) Competition.AddBot(call, entry, score);
        return Parts.Leaderboard;
    }
}

sealed class CompetitionModeEndEvent : CloudFunction
{
    public override bool IsDebug => true;

    public override Answer Run(Call call, Arguments args)
    {
        if (Competition.EntryOf(call) is { } entry && entry.Ends > call.Now) Competition.EndNow(call, entry);
        return Parts.CoreData | Parts.Leaderboard;
    }
}
