using Larkspur.GameFramework;
using Larkspur.Localisation;

namespace Veyra.UI;

/// <summary>An icon and an amount, on a button or a chip. Empty parts take up no space.</summary>
public sealed class PriceTag : Component
{
    [Authored] UILocLabelBase? words;
    [Authored] Image icon = null!;
    [Authored] Label amount = null!;

    public Image Icon => icon;

    /// <summary>Also for colouring a price that is too high.</summary>
    public Label Amount => amount;

    /// <param name="currencyCode">"CN", "GM", "ST" or "RP".</param>
    public void Show(string currencyCode, int price) => Show(Service.Get<UIIconService>().GetCurrencyIcon(currencyCode), $"{price}");

    /// <summary>Any picture, or none, as for a list price.</summary>
    public void Show(Sprite? picture, string text)
    {
        (icon.Sprite, amount.Text) = (picture, text);
        HideWhatIsEmpty();
    }

    public void SetWords(LocID text, params LocSubstring[] substitutes)
    {
        words.OrNull()?.Set(text, substitutes);
        HideWhatIsEmpty();
    }

    protected override void OnEnable() => HideWhatIsEmpty();

    void HideWhatIsEmpty()
    {
        if (words != null) words.Object.SetActive(words.AssignedLocID != 0);
        icon.Object.SetActive(icon.Sprite != null);
        amount.Object.SetActive(amount.Text.Length > 0);
    }
}
