namespace Veyra.Events;

/// <summary>A court case has ended with a verdict.</summary>
public struct CourtCaseVerdictEvent
{
    public string Verdict;
}
