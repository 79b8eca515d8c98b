using Larkspur.GameFramework;

namespace Veyra.Core;

public sealed partial class ProgressionEventSettings
{
    const string NotSetUp = "Progression event server settings not setup! Event";

    /// <exception cref="InvalidOperationException">Something is missing: the message names the first.</exception>
    public void Validate()
    {
        if (progressionEvents is not { Count: > 0 }) throw new InvalidOperationException("No progression events defined!");
        foreach (var one in progressionEvents)
        {
            if (one.ProgressionEventTiers is not { Count: > 0 } tiers) throw new InvalidOperationException($"{NotSetUp} is missing reward tiers!");
            if (string.IsNullOrEmpty(one.EventID)) throw new InvalidOperationException($"{NotSetUp} is missing event ID!");
            foreach (var tier in tiers) Validate(one.EventID, tier);
        }
    }

    static void Validate(string _eventID, ProgressionEventTier? _tier)
    {
        if (_tier is null) throw new InvalidOperationException($"{NotSetUp} '{_eventID}' tier is null!");
        if (string.IsNullOrEmpty(_tier.BundleId)) throw new InvalidOperationException($"{NotSetUp} '{_eventID}' tier is missing bundle ID!");
        if (Service.TryGet<IServerService>() is { } server && server.GetCatalogItemLocal(_tier.BundleId) is null)
            throw new InvalidOperationException($"{NotSetUp} '{_eventID}' tier's bundle item is missing from the Backend catalog: '{_tier.BundleId}'");
    }
}
