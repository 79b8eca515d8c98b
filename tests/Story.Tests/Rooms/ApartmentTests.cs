using Larkspur.Utilities;
using Veyra.Core;
using Veyra.Server;
using Veyra.UI;
using static Veyra.Core.EnvironmentSettings;
using static Veyra.EnvironmentCustomisation.Home01EnvironmentItemTypes;

namespace Veyra.Tests;

public class ApartmentTests : RoomTest
{
    static Task<ApartmentType> OfferKeys(int credits = 20)
    {
        StartGame(Tenant(0) with { Credits = credits });
        Rest();
        Panels.Hide(UIPanelIds.HubWorldMenu);
        var choice = Panels.GetPanel<PNL_ApartmentSelection>().ShowGetSelection();
        Rest();
        return choice;
    }

    [Fact]
    public void An_apartment_can_be_previewed_and_bought_and_keeps_its_furniture()
    {
        var choice = OfferKeys();
        Assert.Empty(Texts("Move in"));
        Choose("The canal flat");
        Assert.StartsWith("PF_Env_Home_2", Room.Name);
        Assert.Single(Texts("Dry at last, and shipshape."));
        Assert.Single(Texts("Furnish it from rank 12."));
        Assert.All(GetApartmentData(ApartmentType.Level2).DefaultItems, piece => Assert.True(ServerService.GetCatalogItemForce(piece)
            .VirtualCurrencyPrices!["CN"] > 0));
        Snap("apartment-canal");
        Choose("Move in");
        Assert.True(Panels.PanelIsActive(UIPanelIds.Store));
        Press(Key.Escape);
        Rest();

        Choose("The restored attic");
        Snap("apartment");
        Assert.Empty(User.Customisation.HomeItems);
        Choose("Move in");
        Snap("apartment-key");
        ClickOn(Panels.GetPanel<PNL_ApartmentSelection>());
        Step(9, 0.1f);
        Snap("apartment-keyhole");
        Assert.Equal(ApartmentType.Level1_Premium, Await(choice));
        Assert.Equal(0, User.Currency.CoinTokens);
        Await(User.SaveCustomisationAsync("Nothing has changed", onlySaveIfChanged: false));

        RestartGame();
        Await(Environments.ShowHomeEnvironmentAsync(showLoading: false));
        Assert.Equal("ENV_APT01_V01_Window", Shown(Window));
        Assert.True(PNL_ApartmentSelection.IsApartmentOwned(ApartmentType.Level1_Premium));

        Dictionary<int, int> chosen = new() { [(int)Window] = Helpers.GetStringHashCode("ENV_APT01_V02_Window") };
        Assert.Equal(chosen[(int)Window], PNL_ApartmentSelection.Furnish(chosen, ApartmentType.Level1_Premium)[(int)Window]);
    }

    [Fact]
    public void A_room_that_was_only_previewed_keeps_nothing_of_the_preview()
    {
        var choice = OfferKeys(credits: 40);
        Choose("The canal flat");
        Choose("Move in");
        ClickOn(Panels.GetPanel<PNL_ApartmentSelection>());

        Assert.Equal(ApartmentType.Level2, Await(choice));
        Assert.Equal("ENV_APT01_V00_Window", Shown(Window));
    }

    [Fact]
    public void A_refused_apartment_purchase_changes_nothing_and_lets_the_player_choose_again()
    {
        var choice = OfferKeys();
        Choose("The restored attic");
        OnServer(User.UserData.UserMasterId, call => call.Inventory.SetBalance("GM", 0));
        Choose("Move in");
        Assert.Empty(User.Customisation.HomeItems);
        Choose("Got it");
        Log.Clear();

        Choose("The attic");
        Choose("Move in");
        Assert.Equal(ApartmentType.Level1, Await(choice));
        Assert.Equal("ENV_APT01_V00_Window", Shown(Window));
    }
}
