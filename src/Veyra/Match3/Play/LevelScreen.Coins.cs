using System.Globalization;
using System.Numerics;

namespace Veyra.Match3;

partial class LevelScreen : ICurrencyUI
{
    const float HitScale = 0.12f, HitSeconds = 0.2f;

    [Authored] Label coins = null!;
    [Authored] SceneObject coin = null!;

    int shownCoins;

    public Vector2 GetUIPosition() => PlaceOf(coin.Transform);

    public void IncrementCashCount(int _amount) => ShowCoins(shownCoins + _amount);

    public void CashHitUI()
    {
        if (coin.Transform.LocalScale == Vector3.One) coin.Transform.PunchScale(new(HitScale, HitScale, 0), HitSeconds, 2).WithOwner(coin);
    }

    public void SetMaxCurrency(int _maxCurrency) => ShowCoins(Math.Max(shownCoins, _maxCurrency));

    void ShowCoins(int amount)
    {
        shownCoins = amount;
        coins.Text = amount.ToString("N0", CultureInfo.InvariantCulture);
    }
}
