using Backend.Server;
using Veyra.DailyGoals;
using Veyra.Server;
using Veyra.Store;

namespace Veyra.Core;

/// <summary>Finds goals and items that settings name but that don't exist. The game would skip them and only log it.</summary>
sealed class SettingsCheck : IContentCheck
{
    public IEnumerable<ContentException> Check()
    {
        var settings = ContentCheck.FindAll<VeyraServerSettings>().ToList();
        var kinds = ContentCheck.FindAll<GoalGenerator>().Select(generator => generator.Address).ToHashSet();
        foreach (var goal in settings.SelectMany(file => file.GoalSettings.Generators))
            foreach (var fault in Missing(goal.Settings, [goal.Address], kinds)) yield return fault;

        var items = ServerConnection.Read(ServerContent.ListItemIds);
        foreach (var step in settings.SelectMany(file => file.Match3Settings.StreakRewards))
            foreach (var fault in Missing(step, step.Items, items)) yield return fault;
        foreach (var offer in ContentCheck.FindAll<OfferSettings>().SelectMany(file => file.offers.Values))
            foreach (var fault in Missing(offer, offer.bundles, items)) yield return fault;
    }

    static IEnumerable<ContentException> Missing(object owner, IEnumerable<string> ids, HashSet<string> known) =>
        from id in ids
        where !known.Contains(id)
        select ContentCheck.FaultOf(owner, $"There is no {id}.{NearestName.Suggest(id, known)}");
}
