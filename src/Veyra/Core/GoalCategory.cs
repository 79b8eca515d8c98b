namespace Veyra.Core;

/// <summary>What a daily goal is about.</summary>
public enum GoalCategory
{
    None = 0,
    Style = 1,
    Environment = 2,
    Currency = 3,
    NarrativeGeneric = 4,
    NarrativeSpecific = 5,
    Match3Easy = 6,
    Match3Hard = 7,
    CompleteAllDaily = 8,
}
