using Larkspur.GameFramework;
using Veyra.Scripts;

namespace Veyra.Tests.Shell;

public sealed class ScriptCheckTests : GameTest
{
    [Theory]
    [InlineData("if level() > 3 then", "expected")]
    [InlineData("while true do end", "loop without an end")]
    [InlineData("local function again() return again() end again()", "loop without an end")]
    [InlineData("string.gsub('a', 'a', function() while true do end end)", "no function")]
    [InlineData("io.open('save')", "nil value")]
    [InlineData("require('os')", "nil value")]
    [InlineData("api.userData.GetType()", "api.userData has no GetType")]
    [InlineData("api.userData.Match3Level = 99", "can only be read")]
    [InlineData("api.ftue.HasCompletedFTUE('Goals')", "FTUESectionId is needed")]
    [InlineData("if level() > 20 then return api.userData.Starz end", "Did you mean Stars?")]
    [InlineData("return api.utilities.CheckCooldown('nag', 1e99)", "1E+99 doesn't fit into Int")]
    public void A_script_error_is_reported_with_its_file_and_line(string code, string expected)
    {
        string[] own = ["scripts/lua_Story", "scripts/lua_Gates", "scripts/lua_Signposts"];
        var scripts = own.ToDictionary(key => key, ContentCatalogue.Load<string>);
        scripts["scripts/lua_Faulty"] = $"-- Takes a gate's place.\nfunction ShopUnlocked() {code} end";

        var fault = Assert.Single(ScriptCheck.Faults(scripts));
        Assert.Equal(("scripts/lua_Faulty.lua", 2), (fault.File, fault.Line));
        Assert.Contains(expected, fault.Fault);
    }

    /// <summary>Each sign adds a level of recursion, and a stack overflow in the interpreter would crash the game.</summary>
    [Fact]
    public void A_long_chain_of_operators_is_parsed_but_an_oversized_script_is_rejected()
    {
        static string Row(int signs) => $"x = {string.Concat(Enumerable.Repeat("- ", signs))}1";
        var runtime = new ScriptRuntime();
        runtime.Run("lua_Long", Row(49_000));
        Assert.Equal(1, runtime.Globals.Get("x").Number);
        var fault = Assert.ThrowsAny<MoonSharp.Interpreter.InterpreterException>(() => runtime.Run("lua_Long", Row(50_000)));
        Assert.Equal("lua_Long:(1,0): longer than 100000 letters", ScriptRuntime.Describe(fault));
    }

    [Theory]
    [InlineData("(", ")"), InlineData("{", "}"), InlineData("function() return ", " end")]
    public void A_script_with_too_many_nested_brackets_is_rejected_before_parsing(string open, string close)
    {
        string Nested(int depth) =>
            $"-- {new string('(', 200)}\nlocal text = '{new string('{', 200)}'\nlocal x = "
            + string.Concat(Enumerable.Repeat(open, depth)) + "1" + string.Concat(Enumerable.Repeat(close, depth));
        new ScriptRuntime().Run("lua_Deep", Nested(50));
        var fault = Assert.ThrowsAny<MoonSharp.Interpreter.InterpreterException>(() => new ScriptRuntime().Run("lua_Deep", Nested(2000)));
        Assert.StartsWith("lua_Deep:(3,0): more than 100 nested brackets", ScriptRuntime.Describe(fault));
    }

    [Theory]
    [InlineData("", "lua_Hub")]
    [InlineData("b", "lua_Hub_variant_b")]
    [InlineData("a, b", "lua_Hub")]
    [InlineData("c,b", "lua_Hub_variant_b lua_Extra_variant_c")]
    public void An_active_variant_replaces_its_script(string active, string expected) => Assert.Equal(expected.Split(' '),
        EmbeddedScriptService.PickVariants(["lua_Hub", "lua_Hub_variant_b", "lua_Extra_variant_c"], active.Split(',')));
}

public sealed class ScriptTests : PlayedGameTest
{
    static EmbeddedScriptService Scripts => Service.Get<EmbeddedScriptService>();

    static T? Ask<T>(string code)
    {
        Scripts.Runtime.Run("lua_Test", $"function Test() {code} end");
        return Scripts.ExecuteScript<T>("Test");
    }

    [Fact]
    public void Script_results_are_converted_and_failures_are_logged_and_give_a_default_value()
    {
        StartGame(new Player { Level = 7, Coins = 123 });
        Assert.Equal(130, Ask<int>("return api.userData.Coins + api.userData.Match3Level"));
        Assert.False(Ask<bool>(""));
        Assert.Equal(EmbeddedScriptResponse.None, Scripts.ExecuteScript("Test"));
        Ask<int>("return EmbeddedScriptResponse.PreventFurtherExecution");
        Assert.Equal(EmbeddedScriptResponse.PreventFurtherExecution, Scripts.ExecuteScript("Test"));
        Assert.Equal(("2", 2), EmbeddedScriptService.ExecuteCustom<string, int>("GoalsLockedInfo"));
        Assert.DoesNotContain(Log, line => line.Kind != LogKind.Info);

        Assert.Equal(0, Ask<int>("return 1e99"));
        Assert.Contains(Log, line => line.Message.EndsWith("the number 1E+99 doesn't fit into Int32", StringComparison.Ordinal));
        Assert.False(Ask<bool>("while true do end"));
        Assert.Contains(Log,
            line => line.Message.StartsWith("Interpreter error in embedded script 'Test': lua_Test:(1,", StringComparison.Ordinal));
        Assert.Equal(EmbeddedScriptResponse.Failure, Scripts.ExecuteScript("Missing"));
        Assert.True(Ask<bool>("return api.fsm.ChangeState('HubWorld').Exception == nil"));      // a handle, not the task itself
    }

    [Fact]
    public void A_script_cooldown_survives_a_restart_and_follows_the_servers_clock()
    {
        const string Check = "return api.utilities.CheckCooldown('nag', 3600)";
        StartGame(new Player());
        Assert.Equal((true, false), (Ask<bool>(Check), Ask<bool>(Check)));
        RestartGame();
        Now += TimeSpan.FromMinutes(59);
        Assert.False(Ask<bool>(Check));
        Now += TimeSpan.FromMinutes(1);
        Assert.True(Ask<bool>(Check));
    }

    [Theory]
    [InlineData(0, 2, 4, "")]
    [InlineData(0, 3, 4, "DecorationUnlocked")]
    [InlineData(1, 1, 7, "DecorationUnlocked StylesUnlocked GoalsEnabled")]
    [InlineData(1, 3, 11, "DecorationUnlocked StylesUnlocked GoalsEnabled MailboxUnlocked")]
    [InlineData(2, 0, 20, "DecorationUnlocked StylesUnlocked GoalsEnabled MailboxUnlocked GoalsUnlocked ShopUnlocked")]
    [InlineData(2, 0, 21, "DecorationUnlocked StylesUnlocked GoalsEnabled MailboxUnlocked GoalsUnlocked ShopUnlocked PromoPopupsEnabled")]
    public void Features_unlock_as_the_story_and_levels_progress(int chapter, int tasksDone, int level, string open)
    {
        string[] gates =
            ["DecorationUnlocked", "StylesUnlocked", "GoalsEnabled", "MailboxUnlocked", "GoalsUnlocked", "ShopUnlocked",
             "PromoPopupsEnabled"];
        StartGame(new Player { Chapter = chapter, TasksDone = tasksDone, Level = level });
        Assert.Equal(open, string.Join(' ', gates.Where(EmbeddedScriptService.ExecuteCustom<bool>)));
    }
}
