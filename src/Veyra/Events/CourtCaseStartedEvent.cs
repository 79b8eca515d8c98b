namespace Veyra.Events;

/// <summary>A court case has begun in a story scene.</summary>
public struct CourtCaseStartedEvent;
