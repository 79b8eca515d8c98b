using Backend.Client;
using Backend.Server;
using Backend.Transport;
using Larkspur.GameFramework;
using Larkspur.Widgets;
using Newtonsoft.Json.Linq;
using Veyra.Core;
using Veyra.Server;
using Veyra.UI;

namespace Veyra.Tests.Server;

/// <summary>Which player's record the game starts with, and in what state it finds it.</summary>
public sealed class AccountTests : PlayedGameTest
{
    /// <summary>Both kinds of external account, of whoever is at the computer.</summary>
    sealed class Elsewhere : ISocialNetwork, IAppleSignIn
    {
        readonly Dictionary<string, string?> secrets = [];

        public string Person = "ada";
        public Task Start = Task.CompletedTask;

        public bool IsLoggedIn { get; private set; }
        public string AccessToken => $"a token of {Person}, which is long enough";
        public string UserId => Person;

        public Task Initialise(string analyticsUserId) => Start;

        public Task<string?> LogIn(params string[] permissions)
        {
            IsLoggedIn = true;
            return Task.FromResult<string?>(null);
        }

        public void LogOut() => IsLoggedIn = false;
        public Task<(string? Name, string? Email)> GetProfile() => Task.FromResult<(string?, string?)>((Person, null));
        public Task<Sprite?> GetPicture(string socialId) => Task.FromResult<Sprite?>(null);
        public void Invite(string message) { }
        public string? GetSecret(string key) => secrets.GetValueOrDefault(key);
        public void SetSecret(string key, string? value) => secrets[key] = value;

        public Task<(IAppleSignIn.Credential? Credential, string? Error)> SignIn() =>
            Task.FromResult<(IAppleSignIn.Credential?, string?)>((new(Person, null, AccessToken), null));
    }

    static ServerService Server => Service.Get<ServerService>();

    [Theory]
    [InlineData(true), InlineData(false)]
    public void Signing_in_keeps_the_game_and_another_account_loads_its_own_after_a_warning(bool isSocial)
    {
        var elsewhere = new Elsewhere();
        Store(new Player { Level = 9 });
        Start();
        string own = User.UserData.UserMasterId;
        Assert.True(Await(SignIn()));
        Assert.Equal((own, 9), (User.UserData.UserMasterId, User.CurrentMatch3Level));

        elsewhere.Person = "bob";
        elsewhere.LogOut();
        Assert.False(Answer("Stay"));
        Assert.Equal(own, User.UserData.UserMasterId);
        Assert.True(Answer("Load it"));
        string other = User.UserData.UserMasterId;
        Assert.NotEqual(own, other);
        Assert.Equal((1, 200), (User.CurrentMatch3Level, User.Currency.Coins));

        CloseGame();
        Start();
        Assert.Equal((other, true), (User.UserData.UserMasterId, Server.SocialAccountLoggedIn));
        Await(Server.LogOutOfSocialAccounts());
        Assert.Equal((own, 9), (User.UserData.UserMasterId, User.CurrentMatch3Level));
        Assert.DoesNotContain(Log, line => line.Message.Contains("a token of"));

        void Start()
        {
            (SocialLoginService.Network, AppleSignInService.Platform) = (elsewhere, elsewhere);
            StartGame();
        }

        Task<bool> SignIn() => isSocial ? Server.LoginAndLinkWithSocial() : Server.LoginAndLinkWithApple();

        bool Answer(string words)
        {
            var signingIn = SignIn();
            StepUntil(() => Texts(words).Any());
            Settle();
            Snap("switch-account");
            Click(words);
            return Await(signingIn);
        }
    }

    /// <summary>Otherwise, its host could play as them wherever they have another account.</summary>
    [Fact]
    public void A_hosted_server_never_receives_a_login_that_works_on_another_server()
    {
        OpenServer();
        var server = new GameServer(SqliteDatabase.InMemory(), ServerConnection.ReadContent(), new() { EverybodyIsDeveloper = true });
        using var host = new Host(new(server, work => work()));
        string Join(string address)
        {
            ServerConnection.Connect(address);
            ServerConnection.Transport = host;
            StartGame();
            Await(Server.FlagAsDevUser());
            string player = User.UserData.UserMasterId;
            GameLoop.Close();
            GameLoop.Restart();
            return player;
        }

        string player = Join("https://one.example");
        Assert.Equal(player, Join("https://ONE.example:443/"));
        Assert.NotEqual(player, Join("https://one.example:5281"));
        Assert.NotEqual(player, Join("https://two.example"));
        Assert.DoesNotContain(host.Heard, call => call.Contains(Device.Id));
        Assert.Contains(host.Heard, call => call.Contains("FlagUserAsDev"));
    }

    sealed class Host(EmbeddedTransport server) : ITransport, IDisposable
    {
        public List<string> Heard { get; } = [];

        public Uri Address => server.Address;
        public HttpMessageHandler FileHandler => server.FileHandler;

        public Task<string> SendAsync(string operation, string? token, string body)
        {
            Heard.Add(body);
            return server.SendAsync(operation, token, body);
        }

        public void Dispose() => server.Dispose();
    }

    [Theory]
    [InlineData("Sign in"), InlineData("Sign in with Apple")]
    public void Signing_in_at_the_title_is_offered_only_if_enabled_and_then_starts_the_game(string words)
    {
        StartWith(new Elsewhere(), offersSigningIn: false);
        Assert.Empty(Texts(words));

        CloseGame();
        StartWith(new Elsewhere(), offersSigningIn: true);
        Network.IsDown = true;
        Click(words);
        DismissError();
        Assert.True(GameFSM.FSM.IsInState("Splash"));

        Network.IsDown = false;
        Click(words);
        StepUntil(() => GameFSM.FSM.IsInState("Narrative"), seconds: 0.1f);
        Assert.True(Server.SocialAccountLoggedIn);
    }

    [Fact]
    public void Signing_in_at_the_title_to_a_game_in_progress_opens_the_home_screen()
    {
        var elsewhere = new Elsewhere();
        Store(new Player { Level = 9 });
        StartWith(elsewhere, offersSigningIn: true);
        Await(Server.LoginAndLinkWithSocial());
        string own = User.UserData.UserMasterId;

        // As on another computer.
        Preferences.DeleteAll();
        Preferences.Save();
        CloseGame();
        OnServer(own, call => call.Sql.Run($"DELETE FROM logins WHERE kind = '{LoginKind.Device.Name()}'"));
        StartWith(elsewhere, offersSigningIn: true);
        Click("Sign in");
        StepUntil(() => FSM_HubWorld.CompletelyInMainMenu, seconds: 0.1f);
        Assert.Equal((own, 9), (User.UserData.UserMasterId, User.CurrentMatch3Level));
    }

    [Fact]
    public void The_sign_out_button_works_again_after_a_failed_attempt()
    {
        StartWith(new Elsewhere(), offersSigningIn: true);
        Await(Server.LoginAndLinkWithApple());
        Scenes.FindAll<UI_AppleLoginButton>().Single(button => button.IsActiveAndEnabled).UpdateAppleLoginButton();
        Network.IsDown = true;
        Click("Sign out of Apple");
        DismissError();
        Network.IsDown = false;
        Click("Sign out of Apple");
        StepUntil(() => !Server.SocialAccountLoggedIn, seconds: 0.1f);
    }

    static void StartWith(Elsewhere elsewhere, bool offersSigningIn)
    {
        OpenServer();
        var offers = JObject.FromObject(new { FacebookLoginEnabled = offersSigningIn, AppleLoginEnabled = offersSigningIn });
        var server = ServerConnection.Embedded;
        server.Content = server.Content.With(ServerContent.SettingsFile, settings => settings["SocialSettings"] = offers);
        (SocialLoginService.Network, AppleSignInService.Platform) = (elsewhere, elsewhere);
        StartGame();
    }

    static void DismissError()
    {
        StepUntil(() => ModalPanel.Top is not null && !Panels.PanelsAnimating, seconds: 0.1f);
        Press(Key.Escape);
        StepUntil(() => ModalPanel.Top is null, seconds: 0.1f);
    }

    [Theory]
    [InlineData(1, 1), InlineData(2, 9), InlineData(4, 9)]
    public void A_save_in_another_format_is_migrated_only_once(int format, int levelAfterwards)
    {
        StartGame(new Player { Level = 9, IsDeveloper = true, Core = new { SaveVersion = format } });
        RestartGame();
        Assert.Equal((UserCoreData.SaveDataVersion, levelAfterwards), (User.CoreData.SaveVersion, User.CurrentMatch3Level));
        Assert.DoesNotContain("MigrateDataV2", Network.Calls);
    }

    [Fact]
    public void A_saved_game_copied_to_another_computer_continues_there()
    {
        StartGame(new Player { Level = 9 });
        string device = Device.Id, saved = Path.Combine(AppFolders.Data, ServerConnection.DatabaseFile);
        CloseGame();
        AppFolders.Use(Path.Combine(AppFolders.Data, "another computer"), null);
        File.Copy(saved, Path.Combine(AppFolders.Data, ServerConnection.DatabaseFile));
        StartGame();
        Assert.NotEqual(device, Device.Id);
        Assert.Equal(9, User.CurrentMatch3Level);
    }

    [Fact]
    public void An_unsupported_game_version_asks_for_an_update_and_leaves_the_save_untouched()
    {
        Store(new Player { Level = 9 });
        ServerConnection.Embedded.Content = ServerConnection.Embedded.Content.With(ServerContent.VersionsFile, versions =>
            versions[0]!["AppVersionRange"] = "99.0");
        BeginToStartGame();
        StepUntil(() => Texts("Fresh from the printer").Any());
        Settle();
        Snap("update-required");
        Click("Quit");
        StepUntil(() => GameLoop.IsQuitting);
        Assert.Equal(["Login", "GetTitleData"], Network.Calls);
        Assert.DoesNotContain(Log, line => line.Kind > LogKind.Warning);
    }

    [Fact]
    public void A_failed_start_shows_an_error_instead_of_loading_forever()
    {
        SocialLoginService.Network = new Elsewhere { Start = Task.FromException(new IOException("The cat has pulled a plug.")) };
        BeginToStartGame();
        StepUntil(() => FullScreenError.CurrentMessage != null);
        Step(2);
        Snap("start-failed");
        Assert.StartsWith("Something broke on our side.", FullScreenError.CurrentMessage);
        Assert.Contains("\nThe cat has pulled a plug.\n", FullScreenError.CurrentMessage);
        Press(Key.Escape);
        Assert.True(GameLoop.IsQuitting);
    }

    [Fact]
    public void A_damaged_cache_is_downloaded_again_and_a_repeated_error_is_reported_once()
    {
        StartGame(new Player());
        int items = Server.DataCache!.CatalogCache.data!.Count();
        CloseGame();
        File.WriteAllBytes(BackendDataCache.CatalogCacheLocation, File.ReadAllBytes(BackendDataCache.CatalogCacheLocation)[..100]);
        StartGame();
        Assert.Equal(items, Server.DataCache!.CatalogCache.data!.Count());
        Assert.Equal(items, ((JArray)BackendDataCache.LoadCachedFileDataSingle(BackendDataCache.CatalogCacheLocation).data!).Count);

        DismissGreetings();
        VeyraServerSettings.Settings.BackendLoggingSettings.LogErrors = true;
        Network.Calls.Clear();
        Network.Fail("WriteEvents", times: 99);
        for (int i = 0; i < 3; i++) EngineLog.Error("The cat is on the keyboard.");
        Step(30, 0.05f);
        // A second call may report that the first wasn't sent, but that is the end of it.
        Assert.InRange(Network.Calls.Count(call => call == "WriteEvents"), 1, 2);
    }

    [Fact]
    public void Hearts_recharge_one_at_a_time_and_turning_the_clock_back_does_not_delay_them()
    {
        StartGame(new Player());
        var lives = User.CoreData.Lives;
        (string Step, Action Do, int Hearts, int MinutesToNext)[] steps =
        [
            ("one lost", lives.ConsumeLife, 4, 25), ("time passes", () => Wait(10), 4, 15), ("another lost", lives.ConsumeLife, 3, 15),
            ("the first is back", () => Wait(16), 4, 24), ("three given", () => lives.AddExtraLives(3), 7, 0),
            ("three lost", () => Lose(3), 4, 25), ("the clock is put back", () => Wait(-600), 4, 25),
            ("the rest lost", () => Lose(4), 0, 25),
            ("a night passes", () => Wait(600), 5, 0),
        ];
        foreach (var (step, action, hearts, minutes) in steps)
        {
            action();
            Assert.Equal((step, hearts, minutes), (step, lives.CurrentLives, (int)Math.Round(lives.TimeUntilRecharge.TotalMinutes)));
        }

        static void Wait(int minutes) => Now = Now.AddMinutes(minutes);

        void Lose(int hearts)
        {
            for (int i = 0; i < hearts; i++) lives.ConsumeLife();
        }
    }

    [Theory]
    [InlineData("Veyra.UI.Shop:Buy(Int32 amount)\nEngine.Debug:LogError(String)", 99, "UI.Shop:Buy")]
    [InlineData("A.B.Box<System.Int32, Veyra.Server.User>:Open(Func(x))", 99, "B.Box<Int32,User>:Open")]
    [InlineData("A.One:Run()\nA.Two:Run()\nA.Three:Run()", 12, "A.One:Run|A.T... Truncated")]
    public void A_reported_stack_trace_is_shortened_to_its_essential_names(string stack, int room, string expected) =>
        Assert.Equal(expected, string.Join('|', ServerService.CompressStackTrace(stack, room, maxLines: 5)));
}
