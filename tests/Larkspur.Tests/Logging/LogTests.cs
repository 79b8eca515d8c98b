namespace Larkspur.Tests;

public sealed class LogTests : LarkspurTest
{
    [Fact]
    public void Log_messages_below_the_threshold_are_dropped()
    {
        Larkspur.Logging.Log.LogLevel = Larkspur.Logging.Log.Severity.Warning;
        Larkspur.Logging.Log.Info("Store", "quiet");
        Larkspur.Logging.Log.Warning("Store", "low stock");
        Larkspur.Logging.Log.TaskStart(Larkspur.Logging.Log.Severity.Error, "Store", "refill");
        Larkspur.Logging.Log.Exception("Store", new IOException("burnt"));
        Assert.Equal(["Warning: Store@ low stock", "Error: Store@ #Start refill", "Exception: Store@ burnt"],
            Log.Select(line => line.Message));
    }
}
