using Engine;

namespace Larkspur.Localisation;

/// <summary>A localised label without effects: all of its text appears at once.</summary>
public sealed class UILocLabelText : UILocLabelBase
{
    FontAsset? originalFont;
    int originalTextSize;
    Label? label;

    public Label? TextLabel => label;

    public override bool IsTextInitialised => label != null;
    public override int CharacterCount => label?.Text.Length ?? 0;
    [NotAuthored] public override Color TextColour { get => label!.Color; set => label!.Color = value; }
    [NotAuthored] public override float FontSize { get => label!.FontSize; set => label!.FontSize = MathF.Truncate(value); }

    protected override void Init()
    {
        label = GetComponent<Label>() ?? throw new InvalidOperationException($"Could not find Text component attached to '{Name}'");
        originalFont = label.Font;
        originalTextSize = (int)label.FontSize;
    }

    protected override void SetTextContent(string _text, bool _shouldRenderRightToLeft)
    {
        if (LocaliseText) label!.Text = forceUpperCase ? _text.ToUpperInvariant() : _text;
    }

    protected override void ForceTextExpansion()
    {
        label!.Wraps = false;
        label.Overflow = TextOverflow.Overflow;
    }

    protected override void ApplyFontOverride()
    {
        var info = LocManager.Find()?.GetTextLocDisplayStyleInfoOrDefault(AssignedFontStyle);
        var font = info?.font.RuntimeAsset;
        label!.Font = font ?? originalFont;
        label.FontSize = font is null ? originalTextSize : MathF.Truncate(info!.fontSizePercentage * originalTextSize);
    }
}
