namespace Veyra.Events;

/// <summary>The player has bought a style.</summary>
public struct PurchasedCustomisationSkinEvent
{
    public string styleCardId;
    public string currencyCode;
    public int cost;
}
