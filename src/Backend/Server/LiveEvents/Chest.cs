using Newtonsoft.Json.Linq;

namespace Backend.Server;

/// <summary>One of the three kinds of event of which a player runs one at a time.</summary>
/// <param name="PointsMember">Where the core data count its points.</param>
sealed record EventKind(string Archetype, SaveKey Chest, string AnswerKey, string PointsMember)
{
    public static readonly EventKind
        Progression = new("ProgressionEvent", new(SaveKey.PlayerData, "ProgressionChests"), "ProgressionEventUserData", "PEPts"),
        Cascade = new("CascadeEvent", new(SaveKey.PlayerData, "CascadeChests"), "CascadeEventUserData", "PEGPts"),
        SeasonPass = new("SeasonPass", new(SaveKey.PlayerData, "SeasonPassChests"), "SeasonPassUserData", "SPPts");

    /// <summary>The chest of the event that was ended or interrupted last. It goes on if a wrong clock was the reason.</summary>
    public SaveKey Other => new(SaveKey.Private, Chest.Name);

    public static readonly IReadOnlyList<EventKind> All = [Progression, Cascade, SeasonPass];

    public static EventKind? Find(string archetype) => All.FirstOrDefault(kind => kind.Archetype == archetype);

    public static EventKind Named(Arguments args, string name) =>
        Find(args.Text(name)) ?? throw new BadArgument($"{name} must be ProgressionEvent, CascadeEvent or SeasonPass.");

    public int RequirementOf(EventTier tier) => this == Cascade ? tier.RequiredLevelGemPoints : tier.RequiredLevelPoints;
}

/// <summary>A player's state in one kind of event: which one runs, until when, and what of it was claimed.</summary>
sealed class Chest(Call call, EventKind kind)
{
    const string EventId = "ProgressionEventID", EndTime = "ProgressionEventEndTime", CooldownTime = "ProgressionEventCooldownTime";

    /// <summary>When the event began, by the clock of that time.</summary>
    const string StartTime = "ProgressionEventStartTime";

    /// <summary>The index of the highest tier that was claimed; -1 at first.</summary>
    const string FreeClaim = "ProgressionEventCurrentClaim", PremiumClaim = "PremiumCurrentClaim";
    const string RunsClaim = "event:";
    const string GrandPrizes = "GrandPrizesClaimed", Decorations = "EarnedDecorations";

    /// <summary>Whether first class was bought.</summary>
    const string Premium = "PremiumActivated";

    /// <summary>How often first class was bought, in this and all earlier passes.</summary>
    const string PremiumCount = "PremiumCount";

    readonly JObject json = call.Saves.Open(kind.Chest).Json;

    public bool IsPremium { get => json.Flag(Premium); private set => json[Premium] = value; }

    public bool IsRunning => Event != null && call.Now < json.Time(EndTime);

    bool HasEnded => call.HasWaited(json.Time(EndTime), TimeSpan.Zero);

    bool IsIdle => string.IsNullOrEmpty(json.Text(EventId));

    /// <summary>Null too for an event that has left the settings.</summary>
    LiveEvent? Event => call.Settings.ProgressionEventSettings.Find(json.Text(EventId));

    /// <summary>Of one that begins now.</summary>
    DateTime EndOfCooldown => call.Now.AddSeconds(call.Settings.ProgressionEventSettings.ProgressionEventCooldownSeconds);

    int Points { get => call.Core[kind.PointsMember]; set => call.Core[kind.PointsMember] = value; }

    /// <summary>
    /// Of this event and all before it. The chest notes the earlier ones with a minus; in that of an ended event, an older version has
    /// left the event's own points, without one.
    /// </summary>
    int PointsInAll => checked(Points - json.Int(kind.PointsMember));

    /// <summary>Also after the event's time, until the game has ended it: levels still show them, and the prizes they reach.</summary>
    public void AddPoints(int points)
    {
        if (Event != null) Points = checked(Points + points);
    }

    public void ActivatePremium() => (IsPremium, json[PremiumCount]) = (true, json.Int(PremiumCount) + 1);

    /// <summary>Starts the open event of highest priority that the player may join.</summary>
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

    /// <summary>Ends the event if its time is up or all is claimed. A pass ends by time alone: its grand prize has no end.</summary>
    /// <returns>The bundles of the tiers that were reached and not claimed, which are paid now.</returns>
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

    /// <summary>
    /// Finds the event in whose time the clock is. One that was ended by a clock that was ahead goes on, with what was reached in the next.
    /// One that began by such a clock goes on too, but for no longer than one that begins now. If the clock then passes that beginning
    /// after all, it was right at first and behind since: the event gets back what it has lost. Not if another runs by then, which began
    /// as time went on.
    /// </summary>
    public void BringBack()
    {
        if (Event is { } old) json[StartTime] ??= call.Claims.Find(RunsClaim + old.EventID)?.Made.ToIso();      // lacking in old saves
        var other = call.Saves.Open(kind.Other);
        var (began, othersStart) = (json.Time(StartTime), other.Json.Time(StartTime));
        bool wasCutOff = (IsIdle || call.IsAhead(began)) && call.IsAhead(other.Json.Time(EndTime));
        if (!call.IsAhead(othersStart) && (wasCutOff || othersStart > began))
        {
            if (wasCutOff || IsIdle || HasEnded) Exchange(other);
            else GiveUpOther();
        }
        if (Event is { } one) FitEnd(one, json.Time(StartTime));
        if (json.Time(CooldownTime) > EndOfCooldown) json[CooldownTime] = EndOfCooldown.ToIso();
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

    /// <summary>Goes on with the other event, with all that was won and bought since it began.</summary>
    void Exchange(SavedObject other)
    {
        var (next, points, premiums, decorations) = (other.Json, PointsInAll, json.Int(PremiumCount), json[Decorations]);
        other.Replace(new JObject(json));
        json.ReplaceAll(next.Properties());
        json[Decorations] = decorations;
        Points = points + json.Int(kind.PointsMember);
        if (premiums > json.Int(PremiumCount)) (IsPremium, json[PremiumCount]) = (true, premiums);
    }

    /// <summary>Forgets the other event. If it was interrupted, first class that was bought for it waits for the next pass.</summary>
    void GiveUpOther()
    {
        var other = call.Saves.Open(kind.Other).Json;
        if (call.IsAhead(other.Time(EndTime)) && other.Flag(Premium)) call.Inventory.Grant(ClaimPremiumSeasonPass.Item);
        call.Saves.Delete(kind.Other);
    }

    /// <summary>Ends it with its window, or in time for a clock that is before its beginning.</summary>
    void FitEnd(LiveEvent one, DateTime began)
    {
        if (one.WindowAt(began, call.Content.RemoteConfig) is not var (start, end)) return;
        if (call.IsAhead(began))
        {
            if (call.Now + (end - start) is var latest && json.Time(EndTime) > latest) json[EndTime] = latest.ToIso();
            return;
        }
        if (json.Time(EndTime) < end) json[EndTime] = end.ToIso();
        call.Claims.Set(RunsClaim + one.EventID, new(1, began));
    }

    bool MayJoin(LiveEvent one) => one.AutoStartEvent && call.Core.Match3Level >= one.RequiredLevel
        && StoryProgress.MainChapter(call.Saves) >= one.RequiredChapter;

    int ClaimOf(string track) => json.ContainsKey(track) ? json.Int(track) : -1;

    void Reset(string? eventId)
    {
        (json[EventId], json[FreeClaim], json[kind.PointsMember], Points) = (eventId, -1, -PointsInAll, 0);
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

    /// <summary>The first lies its own requirement beyond the last tier, the others at even steps after it.</summary>
    IEnumerable<EventTier> TakeGrandPrizes(LiveEvent pass)
    {
        if (pass.GrandPrize is not { } prize) return [];
        int beyond = Points - pass.ProgressionEventTiers[^1].RequiredLevelPoints - prize.RequiredLevelPoints;
        int reached = beyond < 0 ? 0 : 1 + beyond / pass.GrandPrizeRepeatPoints, due = Math.Max(0, reached - json.Int(GrandPrizes));
        json[GrandPrizes] = json.Int(GrandPrizes) + due;
        return Enumerable.Repeat(prize, due);
    }

    /// <summary>Decorations outlast their event. The last in the list is shown where two share a place.</summary>
    void Earn(JObject decoration)
    {
        var others = json.List(Decorations).Where(other => !JToken.DeepEquals(other, decoration));
        json[Decorations] = new JArray(others.Append(decoration.DeepClone()));
    }
}
