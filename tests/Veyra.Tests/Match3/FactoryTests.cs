using Veyra.Match3;

namespace Veyra.Tests.Match3;

public class FactoryTests
{
    readonly TextBoard text = new();

    [Theory]
    [InlineData("Red/5", null)]
    [InlineData("Red/5/more", null)]
    [InlineData("", "Missing parameters!")]
    [InlineData("Red", "Missing parameter: count")]
    [InlineData("red/5", "Parameter 'colour' has an invalid value: red")]
    [InlineData("Red/4", "Parameter 'count' has an invalid value: 4")]
    public void Missing_or_invalid_placement_parameters_are_reported(string values, string? fault) =>
        Assert.Equal(fault, WithParameters().ValidateParameters(values));

    [Theory]
    [InlineData("Blue/5", TileColour.Blue, 5)]
    [InlineData("Blue", TileColour.Blue, 3)]
    [InlineData("Green/5", TileColour.Red, 5)]
    [InlineData(null, TileColour.Red, 3)]
    public void An_invalid_piece_parameter_falls_back_to_its_first_possible_value(string? values, TileColour colour, int count)
    {
        var factory = WithParameters();
        var tile = factory.CreateTile(Int2.Zero, text.Build("r"), new() { Tile = factory, Parameters = values });
        Assert.Equal((colour, count), (tile.GetParameter<TileColour>(0), tile.GetParameter<int>(1)));
    }

    /// <summary>Capital letters weigh more than small ones.</summary>
    [Theory]
    [InlineData("abC", "Cba")]
    [InlineData("aBC", "BCa")]
    [InlineData("abCd", "Cabd")]
    public void Colours_of_equal_weight_keep_the_order_that_existing_seeds_rely_on(string colours, string ordered) =>
        Assert.Equal(ordered, string.Concat(RandomColour_TileFactory.HeaviestFirst([.. colours], letter => char.IsUpper(letter) ? 2 : 1)));

    [Fact]
    public void A_random_gem_avoids_the_colours_of_its_neighbours()
    {
        var factory = SettingsAsset.Create<RandomColour_TileFactory>();
        factory.tileFactories = [.. "rgbypuo".Select(letter => (StandardColour_TileFactory)text[letter]), null];
        var board = text.Build(".r./g.b/.y.".Replace('/', '\n'));
        var colours = Enumerable.Range(0, 100).Select(_ => ((StandardColour_Tile)factory.CreateTile(new(1, 1), board, default)).Colour)
            .Distinct().Order();
        Assert.Equal([TileColour.Pink, TileColour.Purple, TileColour.Orange], colours);
        factory.tileFactories = [null];
        Assert.Throws<InvalidOperationException>(() => factory.CreateTile(new(1, 1), board, default));
    }

    [Fact]
    public void A_tile_factory_without_an_archetype_reports_it()
    {
        var factory = SettingsAsset.Create<Standard_TileFactory>("Box");
        Assert.StartsWith("Tile Archetype has not been set on tile factory (Box",
            Assert.Throws<InvalidOperationException>(() => factory.TileArchetype).Message);
    }

    static Standard_TileFactory WithParameters()
    {
        var factory = TextBoard.Plain("Turns");
        factory.parameters =
        [
            new() { description = "colour", possibleValues = ["Red", "Blue"] },
            new() { description = "count", possibleValues = ["3", "5"] },
        ];
        return factory;
    }
}
