using Backend.Client;
using Newtonsoft.Json.Linq;
using Veyra.Core;
using Veyra.Server;

namespace Veyra.Tests.Adapters;

/// <summary>The functions for a back end without a server, over an authored catalogue.</summary>
public sealed class LocalFunctionTests : PlayedGameTest
{
    /// <summary>Holds 200 credits, 3 stars and a stack of five pens, and only records the requested changes.</summary>
    sealed class Ledger(LocalServerData data) : IInventoryInterface
    {
        readonly IInventory held = new BackendInventory(
            [new BackendInventoryItem(new ItemInstance { ItemId = "pen", ItemInstanceId = "stack", RemainingUses = 5 })],
            new Dictionary<string, int> { ["GM"] = 200, ["ST"] = 3 });

        public List<string> Entries { get; } = [];

        public Task<IReadOnlyList<ICatalogItem>> GetCatalogAsync(string? version, CancellationToken _) =>
            Task.FromResult<IReadOnlyList<ICatalogItem>>(data.CatalogItems["main"]);

        public Task<IInventory> GetInventoryAsync(CancellationToken _) => Task.FromResult(held);
        public Task<IInventory> GrantItemAsync(ICatalogItem item, int amount, CancellationToken _) => Note(amount, item.ItemId);
        public Task<IInventory> RevokeItemAsync(IInventoryItem? item, int amount, CancellationToken _) => Note(-amount, item!.ItemId);
        public Task<IInventory> GrantVirtualCurrencyAsync(string code, int amount, CancellationToken _) => Note(amount, code);
        public Task<IInventory> SubtractVirtualCurrencyAsync(string code, int amount, CancellationToken _) => Note(-amount, code);

        public IInventory ParseInventory(JToken json) => throw new NotSupportedException();

        public IInventory ApplyChangesToInventory(IInventory? current, Dictionary<string, int>? money, List<JObject>? items,
            HashSet<string>? removed) => throw new NotSupportedException();

        public Task<IInventory> PurchaseItemAsync(ICatalogItem item, string code, int amount, string? version, CancellationToken _) =>
            throw new NotSupportedException();

        public Task<IInventory> RevokeItemsAsync(IEnumerable<ItemInventoryQuantity>? items, CancellationToken _) =>
            throw new NotSupportedException();

        Task<IInventory> Note(int amount, string id)
        {
            Entries.Add($"{amount:+0;-0} {id}");
            return Task.FromResult(held);
        }
    }

    [Fact]
    public void Local_functions_charge_and_pay_correctly_and_refuse_bad_amounts_and_overdrafts()
    {
        StartGame(new Player { Level = 7 });
        var (data, pen) = (SettingsAsset.Create<LocalServerData>(), SettingsAsset.Create<LocalCatalogItem>());
        (pen.itemId, pen.virtualCurrencyPrices) = ("pen", [new() { CurrencyCode = "GM", Cost = 50 }]);
        data.catalogVersions.Add(new() { Version = "main", Items = [pen] });
        var (functions, ledger) = (SettingsAsset.Create<LocalProxyScripts>(), new Ledger(data));
        functions.Inventory = ledger;
        int dearestContinue = VeyraServerSettings.Settings.Match3Settings.ContinueCosts[^1].ContinueCost;
        (Func<JObject, Task<JObject>> Run, string Arguments, string Entries)[] calls =
        [
            (functions.PurchaseItem, "{ itemId: 'pen', currencyCode: 'GM', amount: 3 }", "-150 GM, +3 pen"),
            (functions.PurchaseItem, "{ itemId: 'pen', currencyCode: 'GM', amount: 5 }", "refused"),
            (functions.PurchaseItem, "{ itemId: 'pen', currencyCode: 'GM', amount: -1 }", "refused"),
            (functions.PurchaseItem, "{ itemId: 'pen', currencyCode: 'GM', amount: 85899346 }", "refused"),     // wraps to 4 in 32 bits
            (functions.PurchaseItem, "{ itemId: 'pen', currencyCode: 'CN', amount: 1 }", "refused"),
            (functions.RevokeItems, "{ items: [{ itemInstanceId: 'stack', count: 2 }] }", "-2 pen"),
            (functions.StartTask, "{ cost: 3 }", "-3 ST"),
            (functions.StartTask, "{ cost: 4 }", "refused"),
            (functions.StartTask, "{ cost: -1 }", "refused"),
            (functions.ContinueLevel, "{ continueCount: 99 }", $"-{dearestContinue} GM"),
            (functions.CompleteMatch3Level, "{ AddLife: false, CoinsEarned: 0 }", "+1 ST"),
            (functions.CompleteMatch3Level, "{ AddLife: true, CoinsEarned: 40 }", "+1 ST, +40 CN"),
        ];
        foreach (var (run, arguments, entries) in calls)
        {
            ledger.Entries.Clear();
            if (Record.Exception(() => Await(run(JObject.Parse(arguments)))) != null) ledger.Entries.Add("refused");
            Assert.Equal((arguments, entries), (arguments, string.Join(", ", ledger.Entries)));
        }
        Assert.Equal((9, 6), (User.CurrentMatch3Level, User.CoreData.Lives.CurrentLives));
    }
}
