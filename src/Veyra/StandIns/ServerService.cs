using Larkspur.GameFramework;
using Newtonsoft.Json.Linq;
using Veyra.Core;
using Version = Larkspur.Server.Version;

namespace Veyra.Server;

// A stand-in for the start-up until there is a server: a new player who owns nothing, and of whom nothing is kept.
public sealed partial class ServerService : IServiceAsync
{
    public string EssentialsLoadingMessage => "";
    public string FinalLoadingMessage => "";

    public async Task InitEssentials()
    {
        var nowhere = new Nowhere();
        (instance, server, catalogItems, titleData) = (this, nowhere, [], new Dictionary<string, JToken>());
        VeyraServerSettings.UpdateSettings(await VeyraAssets.LoadAssetAsync<VeyraServerSettings>("settings/server-settings"));
        user = new User(nowhere, nowhere);
        await FetchRecord(default);
    }

    public Task InitFinal() => Task.CompletedTask;

    sealed class Nowhere : IServerInterface, IUser, IUserDataInterface, IServerScriptInterface, IInventoryInterface, IInventory
    {
        public IAuthenticationInterface Authentication => throw new NotSupportedException();
        public ITitleDataInterface TitleData => throw new NotSupportedException();
        public ISocialInterface Social => throw new NotSupportedException();
        public IInventoryInterface Inventory => this;
        public IUserDataInterface UserData => this;
        public IServerScriptInterface ServerScript => this;
        public DateTime ServerTimeUTCNow => Clock.UtcNow;
        public DateTime ServerTimeUTCNowNoDebug => Clock.UtcNow;
        public string ServerSettingsVersion => "1";
        public string CatalogVersion => "main";
        public string UserMasterId => "nobody";
        public string UserTitleId => "nobody";
        public string? DisplayName => null;
        public bool NewUser => true;
        public DateTime Created { get; } = Clock.UtcNow;
        public IUser.LoginTypes LoginType => default;
        public IReadOnlyList<IInventoryItem> Items => [];
        public IReadOnlyDictionary<string, int> VirtualCurrency { get; } = new Dictionary<string, int>();
        Task<IInventory> Same => Task.FromResult<IInventory>(this);

        public Task Initialise() => Task.CompletedTask;
        public void InitFinal() { }
        public Task<JObject> ExecuteFunctionAsync(string a, Dictionary<string, object?>? b, Version c, CancellationToken d, bool e) => Task.FromResult(new JObject());
        public Task SaveAsync(string a, JToken b, UserDataStorageType c, string d, CancellationToken e, bool f) => Task.CompletedTask;
        public Task SaveAllAsync(IReadOnlyDictionary<string, JToken> a, UserDataStorageType b, string c, CancellationToken d, bool e) => Task.CompletedTask;
        public Task<JToken> LoadAsync(string a, UserDataStorageType b, CancellationToken c) => throw new KeyNotFoundException();
        public Task<IReadOnlyDictionary<string, JToken>> LoadAllAsync(UserDataStorageType a, CancellationToken b, IReadOnlyList<string>? c) =>
            Task.FromResult<IReadOnlyDictionary<string, JToken>>(new Dictionary<string, JToken>());
        public Task<int> GetStatisticValue(string a) => Task.FromResult(0);
        public void ClearDataCache() { }
        public bool CheckDataCache(UserDataStorageType a, string b, JToken c, string? d) => true;
        public void UpdateDataCache(UserDataStorageType a, string b, JToken c, string d, bool e) { }
        public IInventory ParseInventory(JToken a) => this;
        public Task<IReadOnlyList<ICatalogItem>> GetCatalogAsync(string? a, CancellationToken b) => Task.FromResult<IReadOnlyList<ICatalogItem>>([]);
        public IInventory ApplyChangesToInventory(IInventory? a, Dictionary<string, int>? b, List<JObject>? c, HashSet<string>? d) => this;
        public Task<IInventory> GetInventoryAsync(CancellationToken a) => Same;
        public Task<IInventory> PurchaseItemAsync(ICatalogItem a, string b, int c, string? d, CancellationToken e) => Same;
        public Task<IInventory> GrantItemAsync(ICatalogItem a, int b, CancellationToken c) => Same;
        public Task<IInventory> RevokeItemAsync(IInventoryItem? a, int b, CancellationToken c) => Same;
        public Task<IInventory> RevokeItemsAsync(IEnumerable<ItemInventoryQuantity>? a, CancellationToken b) => Same;
        public Task<IInventory> GrantVirtualCurrencyAsync(string a, int b, CancellationToken c) => Same;
        public Task<IInventory> SubtractVirtualCurrencyAsync(string a, int b, CancellationToken c) => Same;
    }
}
