namespace Engine;

/// <summary>A line below letters, and the colour that their tag gives it.</summary>
readonly record struct TextRule(Rectangle Place, Color? TagColor);
