namespace Engine.Tests.Window;

public sealed class WindowPlaceTests
{
    /// <summary>The monitor has 1278x695 usable pixels from (1, 20), below a title bar.</summary>
    [Theory]
    [InlineData(100, 60, 900, 600, 100, 60, 900, 600)]
    [InlineData(301, 170, 1500, 900, 1, 20, 1278, 695)]         // saved on a larger monitor
    [InlineData(1900, 80, 900, 600, 379, 80, 900, 600)]         // saved on a monitor to the right, now gone
    [InlineData(-700, -5, 900, 600, 1, 20, 900, 600)]
    [InlineData(200, 400, 900, 600, 200, 115, 900, 600)]        // Play lies below the edge
    public void A_restored_window_lies_entirely_on_its_monitor(int x, int y, int width, int height,
        int fittingX, int fittingY, int fittingWidth, int fittingHeight)
    {
        var left = new WindowPlace(x, y, width, height, IsMaximised: true, IsFullScreen: false);
        Assert.Equal(new(fittingX, fittingY, fittingWidth, fittingHeight, true, false), left.Within(1, 20, 1278, 695));
    }
}
