namespace Engine;

/// <summary>A two-pole filter. Its cutoff begins so many octaves off, which dies over a time.</summary>
/// <param name="Cutoff">In Hz; below 50 it multiplies the layer's frequency.</param>
sealed record FilterRecipe(FilterKind Kind, float Cutoff, float Resonance, float Octaves, float Time);
