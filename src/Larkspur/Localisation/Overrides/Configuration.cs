namespace Larkspur.LocalisationOverrides;

/// <summary>Where the tables lie that texts come from before start-up has loaded any.</summary>
public static class Configuration
{
    /// <summary>Content keys; the table with number k lies at index k.</summary>
    public static readonly string[] LocStringsTablesFilePaths = ["Loc_Strings"];
}
