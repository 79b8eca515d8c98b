using Newtonsoft.Json.Linq;

namespace Backend.Server;

/// <summary>Sends the catalogue and the title data for which the game's cache is missing or out of date.</summary>
sealed class LoadCachedData : CloudFunction
{
    public override Answer Run(Call call, Arguments args)
    {
        var (answer, titleData, hashes) = (new JObject(), new JObject(), args.Object("keys"));
        var catalogue = call.Content.Catalogue.Served;
        if (args.SignedNumber("catalogHash") != catalogue.Hash) answer["catalog"] = Describe(catalogue);
        foreach (var (key, value) in call.Content.TitleData)
            if (hashes.Has(key) && hashes.SignedNumber(key) != value.Hash) titleData[key] = Describe(value);
        answer["titleData"] = titleData;
        answer["hasClaimedBonusCurrency"] = HasClaimedBonusCurrency.Describe(call);
        return answer;
    }

    static JObject Describe(ServedJson value) => new() { ["data"] = new JRaw(value.Json), ["cacheHash"] = value.Hash };
}

/// <summary>The login that created the account has already set it up, so this only returns it.</summary>
sealed class NewUserSetup : CloudFunction
{
    public override Answer Run(Call call, Arguments args) => Parts.CoreData | Parts.Inventory;
}

/// <summary>There are no saves from before version 3, so this only pays developers who test the compensation letter.</summary>
sealed class MigrateDataV2 : CloudFunction
{
    public override Answer Run(Call call, Arguments args)
    {
        if (call.IsDeveloper && call.Core.SaveVersion == 2 && call.Content.Catalogue.Find(call.Content.Rules.MigrationGift) is { } gift)
        {
            call.Core.SaveVersion = CoreData.CurrentSaveVersion;
            call.Inventory.Grant(gift.ItemId);
            call.Saves.Open(SaveKey.MigrationData).Replace(new JObject
            {
                ["GrantedCredits"] = gift.AmountOf(Currency.Credits),
                ["GrantedCash"] = gift.AmountOf(Currency.Coins),
                ["GrantedLivesHours"] = gift.Contents.Sum(part => part.Value * SecondsOfLives(call, part.Key)) / TimeSpan.SecondsPerHour,
            });
        }
        return Parts.CoreData | Parts.Notifications | Parts.Inventory;
    }

    static long SecondsOfLives(Call call, string itemId) =>
        call.Content.Catalogue.Find(itemId) is { ItemClass: "infinite_lives", Consumable.UsagePeriod: { } seconds } ? seconds : 0;
}

sealed class MigrateDataV2Claimed : CloudFunction
{
    public override Answer Run(Call call, Arguments args)
    {
        call.Saves.Delete(SaveKey.MigrationData);
        return Parts.Notifications;
    }
}

sealed class DeleteCurrentPlayerAccount : CloudFunction
{
    public override Answer Run(Call call, Arguments args)
    {
        Players.Delete(call);
        return Parts.None;
    }
}

sealed class FlagUserAsDev : CloudFunction
{
    public override bool IsDebug => true;

    public override Answer Run(Call call, Arguments args)
    {
        Players.FlagAsDeveloper(call);
        return Parts.None;
    }
}

sealed class DebugClearSaveData : CloudFunction
{
    public override bool IsDebug => true;

    public override Answer Run(Call call, Arguments args)
    {
        Players.Reset(call);
        return Parts.None;
    }
}

/// <summary>Takes at most the balance.</summary>
sealed class DebugRemoveCurrency : CloudFunction
{
    public override bool IsDebug => true;

    public override Answer Run(Call call, Arguments args)
    {
        string code = args.Text("currencyCode");
        Require(Currency.IsKnown(code), Reason.InvalidArgument, $"There is no currency {code}.");
        call.Inventory.Charge(code, Math.Min(args.Number("amount"), call.Inventory.BalanceOf(code)));
        return Parts.Inventory;
    }
}
