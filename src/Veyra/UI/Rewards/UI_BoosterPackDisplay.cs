using System.Globalization;
using Larkspur.Localisation;
using Larkspur.Utilities;
using Veyra.Server;

namespace Veyra.UI;

/// <summary>A bundle's boosters, side by side. Each shows its amount, or one label serves them all if the amounts are equal.</summary>
public sealed class UI_BoosterPackDisplay : BaseBehaviour
{
    static readonly LocID eachText = "#723308398";

    [Authored] Transform layout = null!;
    [Authored] UILocLabelBase? boostersReceivedTextRef;

    /// <summary>One booster: an image and, if each shows its amount, a label.</summary>
    [Authored] SceneObject spriteTemplate = null!;

    public void Setup(string itemBundleID)
    {
        var bundle = ServerService.GetCatalogItem(itemBundleID, true)
            ?? throw new InvalidOperationException($"Couldn't find bundle in catalog: {itemBundleID}");
        var boosters = bundle.BundleItems.Where(IsBooster).ToList();
        foreach (var child in layout.Children) child.Object.SetActive(false);
        bool showsAmounts = false;
        for (int i = 0; i < boosters.Count; i++)
        {
            var entry = i < layout.ChildCount ? layout.GetChild(i).Object : spriteTemplate.Instantiate(layout.Object);
            entry.SetActive(true);
            entry.GetComponentInChildren<Image>(includeInactive: true)!.Sprite = RewardImageSettings.Current.GetItemSprite(boosters[i].Id);
            if (entry.GetComponentInChildren<Label>(includeInactive: true) is not { } amount) continue;
            amount.Text = $"x{boosters[i].Quantity}";
            showsAmounts = true;
        }
        showsAmounts |= ShowCommonAmount(boosters);
        if (!showsAmounts && boosters.Exists(booster => booster.Quantity != 1))
            EngineLog.Error($"UI_BoosterPackDisplay({Name}) not setup correctly to support displaying booster amount!", this);
    }

    static bool IsBooster(BundledItem item) => item.Id.StartsWith(RewardImageSettings.boosterStartName, StringComparison.Ordinal);

    bool ShowCommonAmount(List<BundledItem> boosters)
    {
        if (boostersReceivedTextRef == null) return false;
        int first = boosters.Count > 0 ? boosters[0].Quantity : 0;
        bool areEqual = first != 0 && boosters.TrueForAll(booster => booster.Quantity == first);
        boostersReceivedTextRef.Object.SetActive(areEqual);
        if (areEqual) boostersReceivedTextRef.Set(eachText, [first.ToString(CultureInfo.InvariantCulture)]);
        return areEqual;
    }
}
