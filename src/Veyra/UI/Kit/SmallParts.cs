using Larkspur.GameFramework;
using Larkspur.Localisation;

namespace Veyra.UI;

/// <summary>Says at the corner of a button that something waits behind it.</summary>
public sealed class UI_Notifier : Component
{
    [Authored] Label? count;

    /// <summary>Shows or hides the first notifier below an object, if there is one.</summary>
    public static void ToggleNotifier(SceneObject? _parent, bool _enabled) =>
        _parent.OrNull()?.GetComponentInChildren<UI_Notifier>(includeInactive: true)?.ToggleNotifier(_enabled);

    public void ToggleNotifier(bool _enabled) => Object.SetActive(_enabled);

    /// <summary>Shows how many things wait; hides when none does.</summary>
    public void ShowCount(int waiting)
    {
        if (count != null) count.Text = $"{waiting}";
        ToggleNotifier(waiting > 0);
    }
}

/// <summary>An icon and an amount, on a button or a chip. What is empty takes no room.</summary>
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

/// <summary>Lets a toggle look like the tab of a file: paper while it is in front, lacquer behind.</summary>
public sealed class FileTab : Component
{
    static readonly Color ink = Color.Parse("#23165E");

    [Authored] UILocLabelBase label = null!;
    [Authored] LocID text = new();
    [Authored] Sprite frontSprite = null!;
    Sprite? backSprite;
    Toggle toggle = null!;
    bool? isInFront;

    protected override void Awake()
    {
        (toggle, backSprite) = (GetComponent<Toggle>()!, GetComponent<Image>()!.Sprite);
        toggle.Changed.AddListener(isOn => { if (isOn) Audio.Play("UI_In"); });
        label.Set(text);
    }

    /// <summary>Looks each frame, as code may switch the toggle without a word.</summary>
    protected override void LateUpdate()
    {
        if (isInFront == toggle.Value) return;
        isInFront = toggle.Value;
        GetComponent<Image>()!.Sprite = toggle.Value ? frontSprite : backSprite;
        var words = label.GetComponent<Label>()!;
        (words.Color, words.StrokeColor) = toggle.Value ? (ink, Color.Clear) : (Color.White, ink);
    }
}
