namespace Engine;

/// <summary>A glyph and its place relative to its character's start on the baseline, in shares of the font size.</summary>
readonly record struct ShapedGlyph(ushort Id, float X, float Y);
