namespace Engine;

/// <summary>A clip's event as one animator runs it.</summary>
readonly record struct BoundEvent(float Time, Action Run);
