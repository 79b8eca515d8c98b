namespace Veyra.Events;

/// <summary>One currency reward of a court case has been claimed.</summary>
public struct CourtCaseRewardClaimedEvent
{
    public string CurrencyCode;
    public int Amount;
}
