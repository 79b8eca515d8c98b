namespace Veyra.Events;

/// <summary>The reward for logging in today has been claimed.</summary>
public struct DailyRewardClaimedEvent
{
    /// <summary>Whole days since the previous claim.</summary>
    public int DaysAbsent;

    /// <summary>Counted from 0.</summary>
    public int DailyRewardIndex;

    /// <summary>A currency code or a catalogue item.</summary>
    public string RewardId;

    public bool IsCurrency;

    /// <summary>As listed, before any doubling.</summary>
    public int CurrencyAmount;
}
