namespace Larkspur.Localisation;

/// <summary>The languages of the game. The tables' columns bear these names.</summary>
public enum LocLanguages { English, French, German, Italian, Spanish }
