using System.Runtime.ExceptionServices;
using System.Text.RegularExpressions;
using MoonSharp.Interpreter;

namespace Veyra.Scripts;

/// <summary>A Lua sandbox with only the string library, in which no call can run for ever.</summary>
sealed partial class ScriptRuntime
{
    /// <summary>The limit for one call. The game's longest takes a few hundred.</summary>
    const int MostInstructions = 100_000;

    /// <summary>A script may change the game's mode, which in turn calls scripts.</summary>
    const int DeepestNesting = 16;

    /// <summary>The limit for nested brackets and blocks in a source. Parsing thousands takes minutes.</summary>
    const int DeepestSource = 100;

    const int LongestSource = 100_000;

    /// <summary>Each character can take the parser a level deeper, as in <c>- - - 1</c>. A stack overflow would end the process.</summary>
    const int ReadersStack = LongestSource * 512;

    readonly Script script = new(CoreModules.String);

    /// <summary>Only a coroutine can be stopped from outside, and creating one takes megabytes, so they are reused.</summary>
    readonly Stack<Coroutine> idleRunners = [];

    readonly DynValue runnerBody;
    int nesting;

    public ScriptRuntime()
    {
        var answer = DynValue.NewCallback(static (_, values) => DynValue.NewYieldReq(values.GetArray()));
        const string Body = "local answer = ... return function(f) while true do f = answer(f()) end end";
        var makeBody = script.LoadString(Body, codeFriendlyName: "host");
        runnerBody = script.Call(makeBody, answer);
        CloseStringLibrary(script.Globals.Get("string").Table);
    }

    public Table Globals => script.Globals;

    /// <exception cref="InterpreterException">It can't be parsed, or fails; the decorated message names chunk and line.</exception>
    public void Run(string name, string source)
    {
        RequireReadable(name, source);
        Call(Read(name, source));
    }

    DynValue Read(string name, string source)
    {
        var function = DynValue.Nil;
        ExceptionDispatchInfo? fault = null;
        var reader = new Thread(() =>
        {
            try { function = script.LoadString(source, codeFriendlyName: name); }
            catch (Exception error) { fault = ExceptionDispatchInfo.Capture(error); }
        }, ReadersStack);
        reader.Start();
        reader.Join();
        fault?.Throw();
        return function;
    }

    static void RequireReadable(string name, string source)
    {
        if (source.Length > LongestSource) throw new UnreadableScriptException($"{name}:(1,0)", $"longer than {LongestSource} letters");
        int depth = 0;
        foreach (Match token in Nesting.Matches(source))
        {
            if (token.Groups["closes"].Success) depth--;
            else if (token.Groups["opens"].Success && ++depth > DeepestSource)
                throw new UnreadableScriptException($"{name}:({source.AsSpan(0, token.Index).Count('\n') + 1},0)",
                    $"more than {DeepestSource} nested brackets and blocks. Is one not closed?");
        }
    }

    /// <summary>What the function returns: nil, a value or a tuple.</summary>
    /// <exception cref="InterpreterException">It fails or doesn't end.</exception>
    public DynValue Call(DynValue function)
    {
        if (nesting == DeepestNesting) throw new InvalidOperationException("Scripts call each other through the game without an end.");
        var runner = idleRunners.TryPop(out var idle) ? idle : NewRunner();
        nesting++;
        try
        {
            var result = runner.Resume(function);
            if (runner.State == CoroutineState.ForceSuspended) throw Endless(runner);
            idleRunners.Push(runner);
            return result;
        }
        finally { nesting--; }
    }

    Coroutine NewRunner()
    {
        var runner = script.CreateCoroutine(runnerBody).Coroutine;
        runner.AutoYieldCounter = MostInstructions;
        return runner;
    }

    ScriptRuntimeException Endless(Coroutine runner)
    {
        var place = runner.GetStackTrace(0).Select(frame => frame.Location).FirstOrDefault(at => at is { IsClrLocation: false });
        return new EndlessScriptException(place?.FormatLocation(script) ?? "?");
    }

    /// <summary>Disallows callbacks, as they would run outside the runner, where nothing counts their instructions.</summary>
    static void CloseStringLibrary(Table library)
    {
        var replace = library.Get("gsub").Callback;
        library["gsub"] = DynValue.NewCallback((context, values) => values[2].Type is DataType.Function
            ? throw new ScriptRuntimeException("gsub takes a text or a table here, no function")
            : replace.Invoke(context, values.GetArray()));
        library.Remove("dump");
    }

    sealed class EndlessScriptException(string place)
        : ScriptRuntimeException($"{place}: stopped after {MostInstructions} instructions. Is there a loop without an end?");

    sealed class UnreadableScriptException(string place, string fault) : ScriptRuntimeException($"{place}: {fault}");

    /// <summary>Matches whatever opens or closes a level, and also comments and strings, so that nothing inside them counts.</summary>
    [GeneratedRegex("""
        (?:--)?\[(?<level>=*)\[.*?\]\k<level>\] | --[^\n]* | "(?:\\.|[^"\\\n])*" | '(?:\\.|[^'\\\n])*'
        | (?<opens>[(\[{]|\b(?:function|do|if|repeat)\b) | (?<closes>[)\]}]|\b(?:end|until)\b)
        """, RegexOptions.Singleline | RegexOptions.IgnorePatternWhitespace)]
    private static partial Regex Nesting { get; }

    /// <summary>The fault, with chunk and line where they are known.</summary>
    public static string Describe(InterpreterException fault) => fault.DecoratedMessage ?? fault.Message;
}
