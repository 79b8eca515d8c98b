using Larkspur.Utilities;
using Veyra.Server;

namespace Veyra.Match3;

/// <summary>Other move counts for some levels, which the server assigns to a test group of players.</summary>
public sealed class TurnCountVariants
{
    Dictionary<int, int> turnCountOverrides = [];

    /// <summary>-1 if the level keeps its own.</summary>
    public int Find(int levelIndex) => turnCountOverrides.GetValueOrDefault(levelIndex, -1);

    /// <summary>A variant that is missing or unreadable is logged, and changes no level.</summary>
    public async Task Load(string? variant)
    {
        if (string.IsNullOrEmpty(variant)) return;
        string key = $"{BackendServerAdapter.BackendVersion.TitleDataVersion.VersionString}_TurnCountVariants_{variant}";
        turnCountOverrides = [];
        try
        {
            // Title data is always JSON, so the text has quotes.
            string text = await ServerService.Server.TitleData.LoadRawAsync(key, nonVersioned: true);
            turnCountOverrides = ParseTurnCountVariantData(text.Trim('"'));
        }
        catch (KeyNotFoundException)
        {
            EngineLog.Warning($"Turn count variant title data key {key} not found. AB turn count variant: '{variant}'!");
        }
        catch (Exception error)
        {
            EngineLog.Error($"Failed to parse turn count variant data for: '{variant}'!");
            EngineLog.Exception(error);
        }
    }

    /// <summary>Parses pairs of a level and its move count, such as "12:25,13:30".</summary>
    public static Dictionary<int, int> ParseTurnCountVariantData(string text)
    {
        Dictionary<int, int> turnCounts = [];
        for (int start = 0; start < text.Length && text.IndexOf(':', start) is >= 0 and var colon;)
        {
            int end = text.IndexOf(',', colon) is >= 0 and var comma ? comma : text.Length;
            turnCounts[text.ExtractInt(start, colon - start)] = text.ExtractInt(colon + 1, end - colon - 1);
            start = end + 1;
        }
        return turnCounts;
    }
}
