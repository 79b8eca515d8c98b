using Larkspur.GameFramework;
using Veyra.Core;
using Veyra.Server;
using Veyra.UI;

namespace Veyra.Tests.Core;

/// <summary>Simulates a tester who knows the sequence of taps.</summary>
public sealed class DebugConsoleTests : PlayedGameTest
{
    const bool Left = true, Right = false;

    static readonly bool[] sequence = [Left, Left, Right, Left, Right, Right, Left, Right];

    static void StartGame(bool allowsDebugTools)
    {
        OpenServer();
        if (allowsDebugTools) ServerConnection.AllowDebugTools();
        StartGame();
    }

    /// <summary>Taps for a tenth of a second each; the last finger stays down.</summary>
    static void Tap(IEnumerable<bool> sides, float pause = 0.4f)
    {
        foreach (bool side in sides)
        {
            InputFeed.ReleasePointer();
            Step(1, pause);
            InputFeed.MovePointer(new(side == Left ? 400 : 1500, 20));
            InputFeed.PressPointer();
            Step(1, 0.1f);
        }
    }

    static bool IsOpen => Panels.GetPanel<PNL_DebugConsole>().Object.ActiveSelf;

    static string SharedLog => File.ReadAllText(DebugConsoleService.SavePath);

    [Fact]
    public void The_secret_tap_sequence_opens_the_debug_console_with_the_latest_log()
    {
        StartGame(allowsDebugTools: true);
        EngineLog.Info("The cat is on the <b>mat</b>.");
        Tap(sequence);
        Step(29, 0.1f);
        Assert.False(IsOpen);
        Step(3, 0.1f);
        Assert.True(IsOpen);
        InputFeed.ReleasePointer();
        Settle();
        Assert.Contains("] The cat is on the <b>mat</b>.\n", SharedLog);
        Assert.Contains(Log, line => line.Message == "Flagged as Dev User");
        Click("Copy all");
        Assert.Equal(SharedLog, Desktop.Clipboard);
        Click("Close");
        Settle();
        Assert.False(IsOpen);
    }

    public static TheoryData<string, bool[], float, float> Slips => new()
    {
        { "a wrong side", [Left, Left, Right, Right, Right, Right, Left, Right], 0.4f, 4 },
        { "too long a pause", sequence, 0.6f, 4 },
        { "let go too early", sequence, 0.4f, 2 },
    };

    [Theory, MemberData(nameof(Slips))]
    public void A_mistake_in_the_tap_sequence_keeps_the_debug_console_closed(string slip, bool[] sides, float pause, float held)
    {
        StartGame(allowsDebugTools: true);
        // Frames are shorter than a pause, so that one that is too long gets noticed.
        foreach (bool side in sides)
        {
            Step((int)(pause / 0.1f) - 1, 0.1f);
            Tap([side], 0.1f);
        }
        Step((int)(held / 0.1f), 0.1f);
        InputFeed.ReleasePointer();
        Step(20, 0.1f);
        Assert.False(IsOpen, slip);
    }

    [Fact]
    public void The_debug_console_stays_closed_and_empty_for_ordinary_players()
    {
        StartGame(allowsDebugTools: false);
        Tap(sequence);
        Step(40, 0.1f);
        Assert.False(IsOpen);
        Service.Get<DebugConsoleService>().ShareLogs();
        Assert.Equal("<No Logs>", SharedLog);
        Assert.DoesNotContain(Log, line => line.Message.Contains("Dev User"));
    }

    [Fact]
    public void The_debug_console_keeps_only_the_latest_log_lines()
    {
        StartGame(allowsDebugTools: true);
        for (int i = 0; i <= DebugConsoleService.MaxLogSize; i++) EngineLog.Info($"line {i}.");
        Service.Get<DebugConsoleService>().ShareLogs();
        Assert.DoesNotContain("line 0.", SharedLog);
        Assert.Contains($"line {DebugConsoleService.MaxLogSize}.", SharedLog);
    }

    [Theory]
    [InlineData("""{"SessionTicket":"A1-b2","x":1}""", """{"SessionTicket":<hidden>,"x":1}""")]
    [InlineData("""body: "{\"EntityToken\":\"NHx8\",\"x\":1}" """, """body: "{\"EntityToken\":<hidden>,\"x\":1}" """)]
    [InlineData("Authorization: Bearer abc.def and more", "Authorization: <hidden> and more")]
    [InlineData("https://x/?token=abc&level=3", "https://x/?token=<hidden>&level=3")]
    [InlineData("""Receipt = {"store":"s","payload":{"a":1}} accepted""", "Receipt = <hidden> accepted")]
    [InlineData("got eyJhbGciOi.eyJzdWIi.SflKx back", "got <hidden> back")]
    [InlineData("""at Play(CancellationToken _cancellationToken) in /a/Token.cs:line 7""",
        """at Play(CancellationToken _cancellationToken) in /a/Token.cs:line 7""")]
    public void Secrets_are_hidden_in_shared_logs(string line, string shared) => Assert.Equal(shared, LogSecrets.Hide(line));
}
