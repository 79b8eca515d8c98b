using Larkspur.Environment;

namespace Larkspur.Tests;

public sealed class PlatformFlagsTests
{
    [Theory]
    [InlineData(0, "Empty")]
    [InlineData(-1, "Everything")]
    [InlineData(5, "Windows | Linux")]
    public void Platform_flags_are_shown_by_name(int mask, string expected) => Assert.Equal(expected, new PlatformFlags(mask).ToString());

    [Fact]
    public void Platform_flags_can_be_combined_and_tested()
    {
        var flags = new PlatformFlags(PlatformId.Linux) | PlatformId.MacOS;
        Assert.True(flags.HasFlag(PlatformId.MacOS));
        Assert.False(flags.HasFlag(PlatformId.Windows));
        Assert.False(new PlatformFlags(-1).HasFlag((PlatformId)99));
    }
}
