namespace Larkspur.Localisation;

/// <summary>What tools that make fonts need to know of a language.</summary>
public sealed record LanguageImportData(string CultureCode, int RenderMode = 4165, int Padding = 4);
