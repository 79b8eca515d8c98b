using Larkspur.GameFramework;

namespace Veyra.UI;

/// <summary>The small pictures of things that many screens show.</summary>
public sealed class UIIconService : Component, IService
{
    [Authored] Sprite starIcon = null!, coinsIcon = null!, coinTokenIcon = null!, reputationIcon = null!;

    /// <param name="_currencyId">"CN", "ST", "GM" or "RP", in any letter case.</param>
    public Sprite GetCurrencyIcon(string? _currencyId) => _currencyId?.ToUpperInvariant() switch
    {
        "CN" => coinsIcon,
        "ST" => starIcon,
        "GM" => coinTokenIcon,
        "RP" => reputationIcon,
        _ => throw new InvalidOperationException($"Unrecognised virtual currency id: {_currencyId}"),
    };
}
