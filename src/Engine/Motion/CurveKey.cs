namespace Engine;

/// <summary>A point that a curve passes, with its slopes before and after. An infinite slope makes a step.</summary>
public readonly record struct CurveKey(float Time, float Value, float InTangent = 0, float OutTangent = 0);
