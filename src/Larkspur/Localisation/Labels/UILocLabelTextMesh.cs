using System.Text;
using Engine;

namespace Larkspur.Localisation;

/// <summary>
/// The localised label of nearly all screens. Codes in its text make parts of it shake, grow or change colour, or insert computed
/// text. It can appear letter by letter, and split a long text into pages.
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
    public override CulledTextStates CulledTextState =>
        TextMesh!.FirstOverflowing >= 0 ? CulledTextStates.HasCulledText : CulledTextStates.HasNoCulledText;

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

    // Splitting a text that is too long into pages.

    public override CulledTextResolutionChart GetCulledTextResolutionChart()
    {
        var chart = base.GetCulledTextResolutionChart();
        var layout = TextMesh!.Layout;
        if (layout.FirstOverflowing < 0) return chart;
        int culled = layout.Characters[layout.FirstOverflowing].SourceIndex;
        if (origins != null) culled = origins[culled];
        chart.textThatWasDisplayed = assignedText[..culled];

        var codes = TextCode.FindAll(assignedText);
        int cut = culled;
        while (cut > 0 && !IsBlank(cut - 1, codes)) cut--;
        bool isBetweenWords = cut > 0;
        if (!isBetweenWords) cut = culled;                  // a single long word breaks where the label ends
        if (cut == 0) return chart;                         // not even a letter fits: another page wouldn't help
        string now = assignedText[..(isBetweenWords ? cut - 1 : cut)], next = assignedText[cut..];

        // Codes that are open at the break apply to both pages.
        var open = TextCode.FindOpenAt(codes, cut);
        var closings = new StringBuilder();
        for (int i = open.Count - 1; i >= 0; i--)
            closings.Append(assignedText[open[i].Start] == '{' ? $"{{/{open[i].Name}}}" : $"</{open[i].Name}>");
        chart.suggestedTextToDisplayThisRound = now + closings;
        chart.suggestedTextToDisplayNextRound = string.Concat(open.Select(o => assignedText[o.Start..o.End])) + next;
        return chart;
    }

    /// <summary>Whether a text can break at a position: at a space or line break, but not within a code.</summary>
    bool IsBlank(int _position, List<TextCode> _codes) =>
        assignedText[_position] is ' ' or '\n' && !_codes.Exists(c => c.Start <= _position && _position < c.End);

    // Letters are revealed through their vertices' opacity; the layout stays the same.

    const float FadeWidth = 0.05f;      // as a fraction of the whole text, on each side

    bool isPushed;

    /// <summary>Sets the opacity of one laid-out character.</summary>
    public void SetCharacterAlpha(int _index, float _alpha)
    {
        var layout = TextMesh!.Layout;
        var character = layout.Characters[_index];
        if (!character.IsVisible) return;
        byte alpha = (byte)(Math.Clamp(_alpha, 0, 1) * 255);
        var colours = layout.VertexColors;
        for (int k = character.FirstVertex; k < character.FirstVertex + 4; k++)
            colours[k] = TextMeshEffect.SetColourAlphaOnly(colours[k], alpha);
    }

    protected override void InitialiseTextFadeIn()
    {
        VisibleCharacterCount = -1;
        if (TextMesh.OrNull() is { } label && label.LayOut().CharacterCount is > 0 and var count)
        {
            for (int i = 0; i < count; i++) SetCharacterAlpha(i, 0);
            UpdateTextFadeIn(TextFadeInSpeed);
            if (TextState == TextStates.FadingIn) Push();
        }
        VisibleCharacterCount = 0;
    }

    protected override void UpdateTextFadeInAmount(float _amount)
    {
        if (TextMesh.OrNull() is not { } label) return;
        int count = label.Layout.CharacterCount, shown = 0;
        for (int i = 0; i < count; i++)
        {
            float place = count > 1 ? i / (count - 1f) : 0;
            float alpha = FadeInType switch
            {
                FadeInTypes.Typewriter => place < _amount ? 1 : 0,
                FadeInTypes.Fade => ShareBetween(Math.Max(0, place - FadeWidth), Math.Min(1, place + FadeWidth), _amount),
                _ => throw new InvalidOperationException($"Invalid fade in type: {FadeInType}"),
            };
            SetCharacterAlpha(i, alpha);
            if (alpha == 1) shown++;
        }
        if (FadeInType != FadeInTypes.Typewriter || shown <= VisibleCharacterCount) return;
        RaiseCharacterFadeIn();
        VisibleCharacterCount = shown;
    }

    protected override void ShowFullTextFadeIn()
    {
        // All letters of a new text are visible; only a reveal hides some.
        if (!isPushed) return;
        TextMesh!.LayOut();
        isPushed = false;
    }

    void Push()
    {
        TextMesh!.PushVertices();
        isPushed = true;
    }

    static float ShareBetween(float _from, float _to, float _value) => Math.Clamp((_value - _from) / (_to - _from), 0, 1);
}
