using Engine;

namespace Larkspur.Localisation;

// Letters appear by their vertices' opacity; the layout stays.
public sealed partial class UILocLabelTextMesh
{
    const float FadeWidth = 0.05f;      // of the whole text, to each side

    bool isPushed;

    /// <summary>Sets the opacity of one laid-out character.</summary>
    public void SetCharacterAlpha(int _index, float _alpha)
    {
        var layout = TextMesh!.Layout;
        var character = layout.Characters[_index];
        if (!character.IsVisible) return;
        byte alpha = (byte)(Math.Clamp(_alpha, 0, 1) * 255);
        var colours = layout.VertexColors;
        for (int k = character.FirstVertex; k < character.FirstVertex + 4; k++) colours[k] = TextMeshEffect.SetColourAlphaOnly(colours[k], alpha);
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
        // A new text comes with all its letters; only a reveal has hidden some.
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
