using Engine;

namespace Larkspur.Localisation;

/// <summary>
/// The localised label of nearly all screens. Codes in its text make parts of it shake, grow, change colour or say something
/// computed; it can appear letter by letter, and break a long text into pages.
/// </summary>
public sealed partial class UILocLabelTextMesh : UILocLabelBase
{
    [Authored] LocManager.FontStyles translatedFontStyle = LocManager.FontStyles.Stroked;

    Label? textMesh;
    FontAsset? originalFont;
    TextMaterial? originalmaterial;
    float originalTextSize;
    bool isInitialised;

    /// <summary>The component that draws the text.</summary>
    public Label? TextMesh => textMesh ??= GetComponent<Label>();

    public override bool IsTextInitialised => isInitialised;
    public override int CharacterCount => TextMesh!.Layout.CharacterCount;
    [NotAuthored] public override Color TextColour { get => TextMesh!.Color; set => TextMesh!.Color = value; }
    [NotAuthored] public override float CharacterSpacing { get => TextMesh!.LetterSpacing; set => TextMesh!.LetterSpacing = value; }
    [NotAuthored] public override float WordSpacing { get => TextMesh!.WordSpacing; set => TextMesh!.WordSpacing = value; }
    [NotAuthored] public override float LineSpacing { get => TextMesh!.LineSpacing; set => TextMesh!.LineSpacing = value; }
    [NotAuthored] public override float ParagraphSpacing { get => TextMesh!.ParagraphSpacing; set => TextMesh!.ParagraphSpacing = value; }
    [NotAuthored] public override float FontSize { get => TextMesh!.FontSize; set => TextMesh!.FontSize = value; }
    public override CulledTextStates CulledTextState => TextMesh!.FirstOverflowing >= 0 ? CulledTextStates.HasCulledText : CulledTextStates.HasNoCulledText;

    protected override void Init()
    {
        var label = TextMesh ?? throw new InvalidOperationException($"Could not find Text component attached to '{Name}'");
        (originalFont, originalTextSize, originalmaterial) = (label.Font, label.FontSize, label.TextMaterial);
        isInitialised = true;
    }

    protected override void SetTextContent(string _text, bool _shouldRenderRightToLeft)
    {
        if (!LocaliseText) return;
        _text = ParseTextEffects(_text);
        TextMesh!.Text = forceUpperCase ? _text.ToUpperInvariant() : _text;
        TextMesh.IsRightToLeft = _shouldRenderRightToLeft;
        if (TextState == TextStates.AllTextShown) ShowFullTextFadeIn();
    }

    protected override void ForceTextExpansion()
    {
        TextMesh!.Wraps = true;
        TextMesh.Overflow = TextOverflow.Overflow;
    }

    protected override void ApplyFontOverride()
    {
        var label = TextMesh!;
        var info = LocManager.Find()?.GetTextMeshLocDisplayStyleInfoOrDefault(AssignedFontStyle);
        if (info?.font.RuntimeAsset is not { } font)
        {
            (label.Font, label.FontSize, label.TextMaterial) = (originalFont, originalTextSize, originalmaterial);
            return;
        }
        label.FontSize = MathF.Truncate(info.richTextFontSizePercentage * originalTextSize);
        label.Font = font;
        var material = translatedFontStyle switch
        {
            LocManager.FontStyles.Normal => info.normalMaterial,
            LocManager.FontStyles.Stroked => info.strokedMaterial,
            _ => info.underlinedMaterial,
        };
        if (material.RuntimeAsset is { } loaded) label.TextMaterial = loaded;
    }
}
