using Engine;

namespace Larkspur.Localisation;

// Letting the text appear bit by bit.
public abstract partial class UILocLabelBase
{
    protected const float SlowFadeInSpeed = 10, NormalFadeInSpeed = 50, FastFadeInSpeed = 90;       // characters a second

    [Authored] bool fadeInText;
    [Authored] FadeInTypes fadeInType;
    TextStates textState = TextStates.AllTextShown;

    /// <summary>Raised when more characters have appeared.</summary>
    public event Action? OnCharacterFadeIn;

    public FadeInTypes FadeInType { get => fadeInType; set => fadeInType = value; }

    /// <summary>From 0 to 1.</summary>
    [NotAuthored] public float FadeInAmount { get; set; }

    public FadeInSpeeds FadeInSpeed { get; set; }

    [NotAuthored] public int VisibleCharacterCount { get; set; } = -1;

    /// <summary>Setting it hides the text and lets it appear anew, or shows all of it at once.</summary>
    [NotAuthored] public TextStates TextState
    {
        get => textState;
        set
        {
            textState = value;
            fadeInText = value == TextStates.FadingIn;
            if (fadeInText) RestartReveal();
            else ShowFullTextFadeIn();
        }
    }

    /// <summary>Characters a second.</summary>
    public float TextFadeInSpeed => GetFadeInSpeed(FadeInSpeed);

    /// <summary>Characters a second.</summary>
    public float GetFadeInSpeed(FadeInSpeeds _speed)
    {
        var set = textMeshEffects.OrNull();
        return _speed switch
        {
            FadeInSpeeds.Slow => set?.SlowFadeInSpeed ?? SlowFadeInSpeed,
            FadeInSpeeds.Fast => set?.FastFadeInSpeed ?? FastFadeInSpeed,
            _ => set?.NormalFadeInSpeed ?? NormalFadeInSpeed,
        };
    }

    protected virtual void InitialiseTextFadeIn() { }
    protected virtual void UpdateTextFadeInAmount(float _amount) { }
    protected virtual void ShowFullTextFadeIn() { }

    protected void RaiseCharacterFadeIn() => OnCharacterFadeIn?.Invoke();

    /// <param name="_speed">Characters a second.</param>
    protected virtual void UpdateTextFadeIn(float _speed)
    {
        if (textState == TextStates.AllTextShown || FadeInSpeed == FadeInSpeeds.Instant) return;
        int characters = CharacterCount;
        FadeInAmount = characters == 0 ? 1 : FadeInAmount + Clock.DeltaTime * _speed / characters;
        UpdateTextFadeInAmount(FadeInAmount);
        if (FadeInAmount < 1) return;
        fadeInText = false;
        textState = TextStates.AllTextShown;
        ShowFullTextFadeIn();
    }

    void RestartReveal()
    {
        FadeInAmount = 0;
        InitialiseTextFadeIn();
    }
}
