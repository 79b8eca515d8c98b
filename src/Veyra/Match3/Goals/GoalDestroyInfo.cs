namespace Veyra.Match3;

/// <summary>A square whose destruction would bring a goal forward. Lower priorities matter first.</summary>
public readonly record struct GoalDestroyInfo(Int2 position, int priority);
