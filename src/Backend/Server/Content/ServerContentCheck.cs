using Newtonsoft.Json.Linq;

namespace Backend.Server;

/// <summary>Checks what no single file can show: that every id exists, and that the numbers fit together.</summary>
sealed class ServerContentCheck(ServerContent content, ContentFiles files, Func<string, bool> hasText)
{
    const string SettingsFile = ServerContent.SettingsFile;

    readonly List<ServerContentException> faults = [];

    ServerSettings Settings => content.Settings;

    public List<ServerContentException> Run()
    {
        foreach (var item in content.Catalogue.Items) CheckItem(item);
        CheckSettings();
        foreach (var one in Settings.ProgressionEventSettings.ProgressionEvents) CheckEvent(one);
        CheckStory();
        CheckNeighbours();
        var rules = content.Rules;
        Exist(ServerContent.RulesFile, [.. rules.StartingBalances.Keys, .. rules.TutorialItems, rules.MigrationGift]);
        Exist(ServerContent.PromoCodesFile, content.PromoCodes.Select(promo => promo.ItemId));
        Exist(ServerContent.GlobalMailFile, content.GlobalMail.Select(letter => letter.Reward?.GrantedId));
        AreUnique(ServerContent.PromoCodesFile, content.PromoCodes.Select(promo => promo.Code));
        AreUnique(ServerContent.GlobalMailFile, content.GlobalMail.Select(letter => letter.Guid));
        foreach (var letter in content.GlobalMail) HaveTexts(ServerContent.GlobalMailFile, letter.LocId, letter.Message);
        return faults;
    }

    void CheckItem(Product item)
    {
        var prices = item.VirtualCurrencyPrices ?? [];
        Exist(item.Source.File, item.Contents.Select(part => part.Key));
        HaveTexts(item.Source.File, item.CustomData?.Text("loc_id"));
        foreach (string code in prices.Keys.Where(code => !Currency.IsKnown(code))) Fault($"has a price in {code}: write CN, GM or ST.");
        if (item.Consumable is { UsagePeriod: > 0 } && !item.IsStackable) Fault("is timed, so it needs \"IsStackable\": true.");

        var within = Within(item);
        if (within.Contains(item)) Fault("contains itself.");
        if (prices.Count > 0 && within.FirstOrDefault(part => part.CustomData?.Flag("hidden") == true) is { } hidden)
            Fault($"has a price and contains the hidden {hidden.ItemId}, which would make the game fail.");

        void Fault(string fault) => faults.Add(item.Source.Fault($"{item.ItemId} {fault}"));
    }

    /// <summary>All items in a bundle, including those in nested bundles.</summary>
    HashSet<Product> Within(Product bundle)
    {
        var found = new HashSet<Product>(ReferenceEqualityComparer.Instance);
        var next = new Stack<Product>([bundle]);
        while (next.TryPop(out var item))
            foreach (var part in item.Contents.Select(part => content.Catalogue.Find(part.Key)).OfType<Product>().Where(found.Add))
                next.Push(part);
        return found;
    }

    void CheckSettings()
    {
        var (daily, goals) = (Settings.DailyRewardSettings, Settings.GoalSettings);
        Exist(SettingsFile, daily.Rewards.Concat(daily.MilestoneRewards).Select(reward => reward.GrantedId));
        Exist(SettingsFile, Settings.EnvironmentSettings.ApartmentsSettings.SelectMany(apartment => apartment.DefaultItems));
        Exist(SettingsFile, goals.Prizes.SelectMany(step => step.Prizes).Select(prize => prize.Trim()));
        AreUnique(SettingsFile, Settings.ProgressionEventSettings.ProgressionEvents.Select(one => one.EventID));
        AreUnique(SettingsFile, goals.Generators.Select(generator => generator.Address));
        if (Settings.Match3Settings.ContinueCosts.Count == 0) Fault(SettingsFile, "continueCosts", "continueCosts needs an entry.");
        if (goals.Prizes.Exists(step => step.Prizes.Count == 0)) Fault(SettingsFile, "prizes", "Every step of prizes needs a prize.");
        foreach (string path in (Settings.Match3Settings.RemoteLevels ?? []).Select(level => level.DownloadPath))
            if (!content.Downloads.ContainsKey(path)) Fault(SettingsFile, path, $"There is no file server/downloads/{path}.");
    }

    void CheckEvent(LiveEvent one)
    {
        Exist(SettingsFile, one.AllTiers.Select(tier => tier.BundleId));
        bool isCompetition = one.EventArchetypeGroup == LiveEvent.Competition;
        if (!isCompetition && EventKind.Find(one.EventArchetypeGroup) == null)
            EventFault("needs the eventArchetypeGroup ProgressionEvent, CascadeEvent, SeasonPass or Competition.");
        if (one.ProgressionEventTiers.Count == 0) EventFault("needs at least one tier.");
        if (one.EventSchedules is not { Count: > 0 } && (isCompetition || one.EventDuration <= 0))
            EventFault("needs a schedule or, unless it is a competition, an eventDuration.");
        if (isCompetition && (one.MaxGroupPlayerCount <= 0 || one.SecondsEndBuffer <= 0))
            EventFault("needs a maxGroupPlayerCount and a secondsEndBuffer.");
        if (one.GrandPrize != null && one.GrandPrizeRepeatPoints <= 0) EventFault("has a grand prize, and needs grandPrizeRepeatPoints.");
        foreach (var decoration in one.AllTiers.SelectMany(tier => tier.EventDecorations ?? []))
        {
            var hashes = PiecesFor(decoration).ToDictionary(RoomFiles.HashOf);
            if (hashes.ContainsKey(decoration.Int("decorationHash"))) continue;
            string choice = string.Join(", ", hashes.Select(piece => $"{piece.Key} for {piece.Value}"));
            EventFault($"has the decorationHash {decoration["decorationHash"]}, which doesn't fit its place. Write {choice}.");
        }

        void EventFault(string fault) => Fault(SettingsFile, one.EventID, $"{one.EventID} {fault}");
    }

    IEnumerable<string> PiecesFor(JObject decoration)
    {
        var room = new Room(decoration["enviromentType"]?.ToObject<RoomType>() ?? default, decoration.Int("environmentIndex"));
        return from item in content.Catalogue.Items
               where item.ItemClass == RoomFiles.ItemClass
               where item.CustomData!.Int("roomID") == Settings.EnvironmentSettings.RoomsSettings.IndexOf(room)
               where item.CustomData!.Int("category") == decoration.Int("decorationSlotID")
               select item.ItemId;
    }

    void CheckStory()
    {
        var story = content.Story;
        StoryFact[] facts = [.. story.Tasks.Values, .. story.Chapters.Values, .. story.Verdicts.Values, .. story.RewardKeys.Values];
        Exist(ServerContent.StoryFile, facts.SelectMany(fact => fact.Pays.Keys));
        Exist(ServerContent.StoryFile, story.Levels.Values.SelectMany(level => level.Pays.Keys));

        var gates = Settings.NarrativeSettings.Chapters.Where((_, number) => number != UnlockChapter.FreeChapter);
        var bought = story.Tasks.Values.Where(task => task is { IsDecoration: false, IsAlternative: false });
        int stars = gates.Sum(chapter => chapter.UnlockCost) + bought.Sum(task => task.Cost);
        if (stars > Settings.MaxMatch3Level)
            Fault(SettingsFile, "maxMatch3Level",
                $"Tasks and gates cost {stars} stars, and {Settings.MaxMatch3Level} levels earn one each: ask for fewer, or add a level.");
    }

    void CheckNeighbours()
    {
        const string File = ServerContent.NeighboursFile;
        AreUnique(File, content.Neighbours.Select(neighbour => neighbour.Id));
        foreach (var neighbour in content.Neighbours)
        {
            if (!content.Looks.ContainsKey(neighbour.Id)) Fault(File, neighbour.Id, $"Nobody in the cast is called {neighbour.Id}.");
            if (!GetUserCustomisationData.FurnitureOf(neighbour, content).Any())
                Fault(File, neighbour.Furniture, $"No furniture of room {neighbour.RoomID} begins with {neighbour.Furniture}.");
        }
    }

    void Exist(string file, IEnumerable<string?> ids)
    {
        foreach (string id in ids.OfType<string>().Distinct())
            if (id != Currency.Reputation && !Currency.IsKnown(id) && content.Catalogue.Find(id) == null)
                Fault(file, id, $"{id} is neither a currency nor an item: add it to server/catalogue, or correct the id.");
    }

    void HaveTexts(string file, params string?[] ids)
    {
        foreach (string id in ids.OfType<string>())
            if (id != "" && !hasText(id)) Fault(file, id, $"No table has the text {id}. Add a row for it to a table in content/texts.");
    }

    void AreUnique(string file, IEnumerable<string> names)
    {
        foreach (var (name, _) in names.CountBy(name => name, StringComparer.OrdinalIgnoreCase).Where(name => name.Value > 1))
            Fault(file, name, $"{name} is there twice.");
    }

    /// <param name="word">The fault is reported at the first name or value that equals this word.</param>
    void Fault(string file, string word, string fault)
    {
        var root = files.Read(file);
        var place = ((JContainer)root.Value).Descendants().FirstOrDefault(token => token switch
        {
            JProperty member => member.Name.Equals(word, StringComparison.OrdinalIgnoreCase),
            JValue { Value: string text } => text == word,
            _ => false,
        });
        faults.Add((root with { Value = place ?? root.Value }).Fault(fault));
    }
}
