using Newtonsoft.Json;
using Veyra.Framework;

namespace Veyra.Tests.Shell;

public sealed class FirstUsesTests : PlayedGameTest
{
    /// <summary>The warm-up doesn't report a failed rehearsal: the first use would merely be slow again.</summary>
    [Fact]
    public void Warm_up_calls_run_on_another_thread_without_errors_or_side_effects()
    {
        StartGame(new Player { Level = 12, Chapter = 1 });
        string before = JsonConvert.SerializeObject(User.CoreData);
        Log.Clear();
        var failures = new List<Exception>();
        foreach (var use in FirstUses.All)
        {
            var other = new Thread(() =>
            {
                try { use(); }
                catch (Exception error) { failures.Add(error); }
            });
            other.Start();
            other.Join();
        }
        Assert.Empty(failures);
        Assert.Empty(Log);
        Assert.Equal(before, JsonConvert.SerializeObject(User.CoreData));
    }
}
