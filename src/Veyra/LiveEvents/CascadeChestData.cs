using Newtonsoft.Json.Linq;
using Veyra.Match3;
using Veyra.Server;
using static Veyra.Core.ProgressionEventSettings;

namespace Veyra.LiveEvents;

/// <summary>The chest of the event that counts gems of one colour, a different one for each tier.</summary>
public sealed class CascadeChestData : EventChestData
{
    /// <summary>Needed at every match, so it is read only once.</summary>
    TileColour[]? colours;

    public override int Points => ServerService.User.CoreData.ProgressionEventGemPoints;

    public override (int From, int To) CurrentStretch => (PreviousEventTier?.RequiredLevelGemPoints ?? 0, base.CurrentStretch.To);

    public override int PointsFor(ProgressionEventTier tier) => tier.RequiredLevelGemPoints;

    /// <summary>The colour that a tier counts. The event's schedule lists them in its metadata: <c>{"colours": ["Blue", …]}</c>.</summary>
    public TileColour GetCascadeEventTileType(int tier) => (colours ??= ReadColours())[tier % colours.Length];

    TileColour[] ReadColours()
    {
        var settings = EventSettings ?? throw new InvalidOperationException($"Missing event settings for event {ProgressionEventID}");

        // The last prizes may be claimed after the schedule has closed.
        string? metadata = settings.EventSchedules.ElementAtOrDefault(Math.Max(settings.CurrentEventScheduleID, 0))?.jsonMetadata;
        return !string.IsNullOrWhiteSpace(metadata) && JObject.Parse(metadata)["colours"] is JArray { Count: > 0 } names
            ? [.. names.Select(name => Enum.Parse<TileColour>((string)name!))]
            : throw new InvalidOperationException($"The schedule of event {ProgressionEventID} has no \"colours\" in its jsonMetadata.");
    }
}
