using Newtonsoft.Json.Linq;

namespace Backend.Server;

/// <summary>One of the three kinds of event. A player takes part in one event of each kind at a time.</summary>
/// <param name="PointsMember">The member of the core data that counts its points.</param>
sealed record EventKind(string Archetype, SaveKey Chest, string AnswerKey, string PointsMember)
{
    public static readonly EventKind
        Progression = new("ProgressionEvent", new(SaveKey.PlayerData, "ProgressionChests"), "ProgressionEventUserData", "PEPts"),
        Cascade = new("CascadeEvent", new(SaveKey.PlayerData, "CascadeChests"), "CascadeEventUserData", "PEGPts"),
        SeasonPass = new("SeasonPass", new(SaveKey.PlayerData, "SeasonPassChests"), "SeasonPassUserData", "SPPts");

    /// <summary>The chest of the event that was last ended or interrupted, which resumes if a wrong clock was the reason.</summary>
    public SaveKey Other => new(SaveKey.Private, Chest.Name);

    public static readonly IReadOnlyList<EventKind> All = [Progression, Cascade, SeasonPass];

    public static EventKind? Find(string archetype) => All.FirstOrDefault(kind => kind.Archetype == archetype);

    public static EventKind Named(Arguments args, string name) =>
        Find(args.Text(name)) ?? throw new BadArgument($"{name} must be ProgressionEvent, CascadeEvent or SeasonPass.");

    public int RequirementOf(EventTier tier) => this == Cascade ? tier.RequiredLevelGemPoints : tier.RequiredLevelPoints;
}

/// <summary>A player's state in one kind of event: which event is running, until when, and what was claimed.</summary>
sealed partial class Chest(Call call, EventKind kind)
{
    const string EventId = "ProgressionEventID", EndTime = "ProgressionEventEndTime", CooldownTime = "ProgressionEventCooldownTime";

    /// <summary>The index of the highest tier that was claimed; -1 at first.</summary>
    const string FreeClaim = "ProgressionEventCurrentClaim", PremiumClaim = "PremiumCurrentClaim";
    const string RunsClaim = "event:";
    const string GrandPrizes = "GrandPrizesClaimed", Decorations = "EarnedDecorations";

    /// <summary>Whether first class was bought.</summary>
    const string Premium = "PremiumActivated";

    readonly JObject json = call.Saves.Open(kind.Chest).Json;

    public bool IsPremium { get => json.Flag(Premium); private set => json[Premium] = value; }

    public bool IsRunning => Event != null && call.Now < json.Time(EndTime);

    bool HasEnded => call.HasWaited(json.Time(EndTime), TimeSpan.Zero);

    bool IsIdle => string.IsNullOrEmpty(json.Text(EventId));

    /// <summary>Also null for an event that was removed from the settings.</summary>
    LiveEvent? Event => call.Settings.ProgressionEventSettings.Find(json.Text(EventId));

    /// <summary>For a cooldown that begins now.</summary>
    DateTime EndOfCooldown => call.Now.AddSeconds(call.Settings.ProgressionEventSettings.ProgressionEventCooldownSeconds);

    int Points { get => call.Core[kind.PointsMember]; set => call.Core[kind.PointsMember] = value; }

    /// <summary>Also counts after the event's time, until the game ends it: levels still show points, and the prizes they reach.</summary>
    public void AddPoints(int points)
    {
        if (Event != null) Points = checked(Points + points);
    }

    public void ActivatePremium() => (IsPremium, json[PremiumCount]) = (true, json.Int(PremiumCount) + 1);

    /// <summary>Starts the open event with the highest priority that the player may join.</summary>
    public void TryStart()
    {
        if (!IsIdle || call.Now < json.Time(CooldownTime)) return;
        foreach (var one in call.Settings.ProgressionEventSettings.OfKind(kind.Archetype).Where(MayJoin))
        {
            if (one.WindowAt(call.Now, call.Content.RemoteConfig) is not var (start, end)) continue;
            string runs = RunsClaim + one.EventID;
            if (call.Claims.Find(runs) is { } last && (!one.CanRepeat || last.Made >= start)) continue;
            call.Claims.Add(runs);
            if (call.IsAhead(call.Saves.Open(kind.Other).Json.Time(EndTime))) GiveUpOther();
            Reset(one.EventID);
            (json[StartTime], json[EndTime]) = (call.Now.ToIso(), end.ToIso());
            return;
        }
    }

    /// <summary>Ends the event if its time is up or everything is claimed. A pass ends only by time: its grand prize repeats.</summary>
    /// <returns>The bundles of tiers that were reached but not claimed, which are paid now.</returns>
    public List<string> TryEnd()
    {
        if (IsIdle) return [];
        bool isOver = Event is not { } one || HasEnded
            || (kind != EventKind.SeasonPass && ClaimOf(FreeClaim) >= one.ProgressionEventTiers.Count - 1);
        if (!isOver) return [];
        var paid = ClaimReached();
        if (HasEnded)
        {
            GiveUpOther();
            call.Saves.Open(kind.Other).Replace(new JObject(json));
        }
        Reset(null);
        json[CooldownTime] = EndOfCooldown.ToIso();
        return paid;
    }

    /// <returns>The bundles that were granted.</returns>
    public List<string> ClaimReached()
    {
        if (Event is not { } one) return [];
        var due = TakeReached(one.ProgressionEventTiers, FreeClaim);
        if (IsPremium) due = [.. due, .. TakeReached(one.PremiumEventTiers ?? [], PremiumClaim), .. TakeGrandPrizes(one)];
        foreach (var tier in due)
        {
            call.Inventory.Grant(tier.BundleId);
            foreach (var decoration in tier.EventDecorations ?? []) Earn(decoration);
        }
        return due.ConvertAll(tier => tier.BundleId);
    }

    bool MayJoin(LiveEvent one) => one.AutoStartEvent && call.Core.Match3Level >= one.RequiredLevel
        && StoryProgress.MainChapter(call.Saves) >= one.RequiredChapter;

    int ClaimOf(string track) => json.ContainsKey(track) ? json.Int(track) : -1;

    void Reset(string? eventId)
    {
        (json[EventId], json[FreeClaim], PointsBefore, Points) = (eventId, -1, PointsInAll, 0);
        json[Decorations] ??= new JArray();
        if (kind == EventKind.SeasonPass) (IsPremium, json[PremiumClaim], json[GrandPrizes]) = (false, -1, 0);
    }

    List<EventTier> TakeReached(List<EventTier> tiers, string track)
    {
        int claimed = ClaimOf(track);
        var reached = tiers.Skip(claimed + 1).TakeWhile(tier => kind.RequirementOf(tier) <= Points).ToList();
        json[track] = claimed + reached.Count;
        return reached;
    }

    /// <summary>The first needs its own requirement on top of the last tier's, and the others follow at regular intervals.</summary>
    IEnumerable<EventTier> TakeGrandPrizes(LiveEvent pass)
    {
        if (pass.GrandPrize is not { } prize) return [];
        int beyond = Points - pass.ProgressionEventTiers[^1].RequiredLevelPoints - prize.RequiredLevelPoints;
        int reached = beyond < 0 ? 0 : 1 + beyond / pass.GrandPrizeRepeatPoints, due = Math.Max(0, reached - json.Int(GrandPrizes));
        json[GrandPrizes] = json.Int(GrandPrizes) + due;
        return Enumerable.Repeat(prize, due);
    }

    /// <summary>Decorations outlast their event. If two share a place, the last in the list is shown.</summary>
    void Earn(JObject decoration)
    {
        var others = json.List(Decorations).Where(other => !JToken.DeepEquals(other, decoration));
        json[Decorations] = new JArray(others.Append(decoration.DeepClone()));
    }
}
