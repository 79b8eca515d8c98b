using Larkspur.GameFramework;
using Veyra.Core;
using Veyra.Server;

namespace Veyra.Services;

public enum PromoCodeResult { Successful = 0, AlreadyRedeemed = 1, InvalidCode = 2 }

/// <summary>Sends a code that the player has entered to the server, which knows what it is worth.</summary>
public sealed class PromoCodeService : IService
{
    /// <returns>After a success, the item that was granted, if the catalogue has it.</returns>
    public async Task<(PromoCodeResult Result, ICatalogItem? Item)> RedeemPromoCode(string promoCode)
    {
        Dictionary<string, object?> arguments = new()
        {
            ["promoCode"] = promoCode,
            ["settingsVersion"] = ServerService.Server.ServerSettingsVersion,
            ["catalogVersion"] = ServerService.Server.CatalogVersion,
        };
        var call = await AsyncCall.TryAllowRetry(() => ServerService.User.RunGenericUpdateServerScript("Entity-RedeemPromoCode", arguments),
            FailureTexts.ServerSilent, FailureTexts.NoConnectionBody);
        return (string?)call.Result["error"] switch
        {
            null or "" => (PromoCodeResult.Successful, ServerService.GetCatalogItem((string?)call.Result["itemId"])),
            "InvalidPromoCode" => (PromoCodeResult.InvalidCode, null),
            "AlreadyRedeemed" => (PromoCodeResult.AlreadyRedeemed, null),
            var other => throw new InvalidOperationException($"Unrecognised promo code redeem error: {other}"),
        };
    }
}
