using Veyra.Match3;

namespace Veyra.Tests.Match3;

public class Match3SettingsTests
{
    [Theory]
    [InlineData("settings/match3/animation")]
    [InlineData("settings/match3/factory-library")]
    public void The_board_settings_can_be_loaded(string address) => Assert.NotNull(GameContent.Load<SettingsAsset>(address));

    [Fact]
    public async Task The_factory_library_loads_each_tile_factory_once_and_can_release_it()
    {
        var library = GameContent.Load<FactoryLibrary>("settings/match3/factory-library");
        var red = await library.GetColourTileFactory(TileColour.Red);
        Assert.Same(red, await library.GetColourTileFactory(TileColour.Red));
        Assert.Equal(TileColour.Red, ((StandardColour_TileFactory)red).Colour);
        var missing = await Assert.ThrowsAsync<Exception>(() => library.GetMixingPotColourTileFactory(TileColour.Wildcard));
        Assert.Equal("Colour Wildcard could not be found in colour tile factory library!", missing.Message);
        library.ReleaseLoadedTileFactories();
    }
}
