namespace Engine.Tests;

public sealed class EngineLogTests : EngineTest
{
    sealed class ClosedTerminal : StringWriter
    {
        public override void WriteLine(string? text) => throw new IOException("Input/output error");
    }

    [Fact]
    public void Logging_still_works_after_the_terminal_is_closed()
    {
        var (output, errors) = (Console.Out, Console.Error);
        using var closed = new ClosedTerminal();
        Console.SetOut(closed);
        Console.SetError(closed);
        EngineLog.WritesToTerminal = true;
        try
        {
            EngineLog.Info("a");
            EngineLog.Error("b");
        }
        finally
        {
            EngineLog.WritesToTerminal = false;
            Console.SetOut(output);
            Console.SetError(errors);
        }
        Assert.Equal(["a", "b"], Log.Select(line => line.Message));
    }
}
