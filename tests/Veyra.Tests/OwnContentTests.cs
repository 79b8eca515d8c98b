namespace Veyra.Tests;

public sealed class OwnContentTests : GameTest
{
    [Fact]
    public void All_of_the_games_content_is_without_fault()
    {
        var faults = ContentCheck.Run();
        Assert.True(faults.Count == 0, string.Join("\n", faults.Select(f => f.Message)));
    }
}
