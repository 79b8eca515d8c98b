using System.Numerics;

namespace Veyra.Match3;

/// <summary>The coin counter on the level screen, as the board sees it.</summary>
public interface ICurrencyUI
{
    /// <summary>Where coins fly to, in the world.</summary>
    Vector2 GetUIPosition();

    void IncrementCashCount(int _amount);

    /// <summary>A coin has arrived in this frame.</summary>
    void CashHitUI();

    /// <summary>What the level has paid in all.</summary>
    void SetMaxCurrency(int _maxCurrency);
}
