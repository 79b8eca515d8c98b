namespace Veyra.Events;

/// <summary>Asks for the popup that shows what was bought.</summary>
public struct ShowStorePurchasesScreen
{
    /// <summary>The catalogue id of what was bought.</summary>
    public string bundleCode;
}
