namespace Larkspur.Localisation;

// Codes in the text.
public sealed partial class UILocLabelTextMesh
{
    public string ParseTextEffects(string _text) => _text;

    protected override void LateUpdate()
    {
        bool isRevealing = TextState == TextStates.FadingIn;
        UpdateTextFadeIn(TextFadeInSpeed);
        if (isRevealing && TextState == TextStates.FadingIn) Push();
    }
}
