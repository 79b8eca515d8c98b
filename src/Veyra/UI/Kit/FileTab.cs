using Larkspur.Localisation;

namespace Veyra.UI;

/// <summary>Makes a toggle look like a file tab: paper when in front, lacquer when behind.</summary>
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

    /// <summary>Checks every frame, as code may change the toggle without raising an event.</summary>
    protected override void LateUpdate()
    {
        if (isInFront == toggle.Value) return;
        isInFront = toggle.Value;
        GetComponent<Image>()!.Sprite = toggle.Value ? frontSprite : backSprite;
        var words = label.GetComponent<Label>()!;
        (words.Color, words.StrokeColor) = toggle.Value ? (ink, Color.Clear) : (Color.White, ink);
    }
}
