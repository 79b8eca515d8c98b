using Larkspur.UIPanels;

namespace Larkspur.Tests.UIPanels;

public sealed class PanelNameTests
{
    [Fact]
    public void Blank_panel_names_all_mean_none_but_remain_different_keys()
    {
        PanelID[] blank = [PanelID.None, "", "   "];
        foreach (var left in blank)
        {
            Assert.All(blank, right => Assert.True(left == right));
            Assert.True(left != "Store" && left.ToString() == "None");
        }
        Assert.Equal(3, new PanelSet(blank).Count);
        Assert.Equal("Popup/Rate Store None", string.Join(" ", new PanelID[] { PanelID.None, "Store", "Popup/Rate" }.Order()));
    }
}
