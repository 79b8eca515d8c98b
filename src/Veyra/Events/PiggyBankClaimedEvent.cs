namespace Veyra.Events;

/// <summary>The contents of the piggy bank have been claimed.</summary>
public struct PiggyBankClaimedEvent
{
    public int ClaimedCredits;
}
