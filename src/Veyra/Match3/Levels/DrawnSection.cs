namespace Veyra.Match3;

/// <summary>A window of a drawn level: up to 13 columns and 10 rows that are played until they are done.</summary>
public sealed class DrawnSection
{
    /// <summary>Its first column and row in play, counted from 0 in the drawing.</summary>
    public int column, row;

    /// <summary>What has to be collected in it, as in the level itself. It counts only while the section is in play.</summary>
    public Dictionary<string, string> goals = [];

    /// <summary>How many collectables have to reach its last row.</summary>
    public int drops;
}
