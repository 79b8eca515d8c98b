using Engine;
using Larkspur.LocalisationOverrides;

namespace Larkspur.Localisation;

/// <summary>
/// Shows a text from the localisation tables in the current language and its font. Updates when the language changes, and can
/// reveal its text gradually. Templates refer to the text by its id: <c>text="Retry"</c>.
/// </summary>
public abstract class UILocLabelBase : Component
{
    [Authored] bool localiseText = true;
    int assignedLocHashId;
    [Authored] LocalisationTextDisplayStyleTypes assignedFontStyle = LocalisationTextDisplayStyleTypes.Default;
    [Authored] LocSubstring?[]? locSubstituteStrings;
    [Authored] Color[]? highlightedTextColours;
    [Authored] protected bool forceUpperCase;
    [Authored] protected TextMeshEffectSet? textMeshEffects;
    protected string assignedText = "";

    /// <summary>The text, as templates set it. It is looked up when the label wakes.</summary>
    [Authored] LocID Text { get => new(assignedLocHashId); set => assignedLocHashId = value; }

    [NotAuthored] public TextUsageTypes TextUsageType { get; set; }

    /// <summary>If false, the text component stays as it is.</summary>
    public bool LocaliseText { get => localiseText; set => localiseText = value; }

    public LocalisationTextDisplayStyleTypes AssignedFontStyle { get => assignedFontStyle; set => assignedFontStyle = value; }

    [NotAuthored] public LocID? AssignedLocID
    {
        get => new(assignedLocHashId);
        set
        {
            assignedLocHashId = value;
            TextUsageType = TextUsageTypes.IsUsingLocString;
            Refresh();
        }
    }

    public abstract bool IsTextInitialised { get; }
    public abstract int CharacterCount { get; }
    [NotAuthored] public abstract Color TextColour { get; set; }
    [NotAuthored] public virtual float CharacterSpacing { get; set; }
    [NotAuthored] public virtual float WordSpacing { get; set; }
    [NotAuthored] public virtual float LineSpacing { get; set; }
    [NotAuthored] public virtual float ParagraphSpacing { get; set; }
    public virtual CulledTextStates CulledTextState => CulledTextStates.HasNoCulledText;
    [NotAuthored] public virtual float FontSize { get => 0; set { } }

    protected abstract void Init();
    protected abstract void SetTextContent(string _text, bool _shouldRenderRightToLeft);

    /// <summary>Makes all of the text visible, even beyond the label's bounds.</summary>
    protected abstract void ForceTextExpansion();

    protected abstract void ApplyFontOverride();

    protected override void Awake()
    {
        if (IsTextInitialised) return;
        Init();
        ApplyFontOverride();
    }

    protected override void Start() => Refresh();

    protected override void OnEnable() => Refresh();

    protected override void LateUpdate() => UpdateTextFadeIn(GetFadeInSpeed(FadeInSpeed));

    public void Set(int _locHashId) => Set(_locHashId, null, null);
    public void Set(int _locHashId, LocSubstring?[]? _substitutes) => Set(_locHashId, _substitutes, null);
    public void Set(int _locHashId, Color[]? _colours) => Set(_locHashId, null, _colours);
    public void Set(LocID? _locId) => Set(_locId, null, null);
    public void Set(LocID? _locId, LocSubstring?[]? _substitutes) => Set(_locId, _substitutes, null);
    public void Set(LocID? _locId, Color[]? _colours) => Set(_locId, null, _colours);
    public void Set(LocID? _locId, LocSubstring?[]? _substitutes, Color[]? _colours) => Set((int)_locId, _substitutes, _colours);
    public void Set(LocStruct _loc) => Set(_loc.locId, _loc.locSubstrings, _loc.highlightedTextColours);

    /// <summary>Shows a text. Does nothing if it is already shown with equal substitutes and colours.</summary>
    public void Set(int _locHashId, LocSubstring?[]? _substitutes, Color[]? _colours)
    {
        if (_locHashId != assignedLocHashId) (assignedLocHashId, locSubstituteStrings) = (_locHashId, _substitutes);
        else if (!DoArraysHaveMatchingContents(locSubstituteStrings, _substitutes)) locSubstituteStrings = _substitutes;
        else if (DoArraysHaveMatchingContents(highlightedTextColours, _colours)) return;
        highlightedTextColours = _colours;
        TextUsageType = TextUsageTypes.IsUsingLocString;
        assignedText = "";
        Refresh();
    }

    public void SetSubstituteStrings(LocSubstring? _substitute) => SetSubstituteStrings([_substitute]);

    public void SetSubstituteStrings(LocSubstring?[]? _substitutes)
    {
        if (DoArraysHaveMatchingContents(locSubstituteStrings, _substitutes)) return;
        locSubstituteStrings = _substitutes;
        Refresh();
    }

    public void SetHighlightedTextColours(Color[]? _colours)
    {
        if (DoArraysHaveMatchingContents(highlightedTextColours, _colours)) return;
        highlightedTextColours = _colours;
        Refresh();
    }

    /// <summary>Shows these words in every language, until an id is set.</summary>
    public void SetTextDirectly(string? _text)
    {
        _text ??= "";
        if (assignedText == _text) return;
        assignedText = _text;
        TextUsageType = TextUsageTypes.WasSetDirectly;
        Refresh();
        SetTextContent(_text, false);
        if (textState == TextStates.FadingIn) RestartReveal();
    }

    /// <summary>Looks up the text again and shows it.</summary>
    public virtual void Refresh()
    {
        if (!IsTextInitialised) Init();
        ApplyFontOverride();
        if (fadeInText)
        {
            SetTextContent(assignedText, false);
            TextState = TextStates.FadingIn;
        }
        if (TextUsageType == TextUsageTypes.WasSetDirectly) return;
        if (assignedLocHashId != 0)
        {
            assignedText = GetSanitisedText();
            SetTextContent(assignedText, LocManager.IsLanguageRightToLeft() && !System.Text.Ascii.IsValid(assignedText));
            if (textState == TextStates.FadingIn) RestartReveal();
        }
        else if (IsTextInitialised)
        {
            textState = TextStates.AllTextShown;
            assignedText = "";
            SetTextContent("", false);
        }
    }

    public virtual CulledTextResolutionChart GetCulledTextResolutionChart() => new()
    {
        fullTextToBeDisplayed = assignedText,
        textThatWasDisplayed = assignedText,
        suggestedTextToDisplayThisRound = assignedText,
        suggestedTextToDisplayNextRound = "",
    };

    /// <summary>
    /// Whether two arrays are different objects with equal contents. The very same array never matches, as its contents may
    /// have changed since it was set.
    /// </summary>
    protected static bool DoArraysHaveMatchingContents<T>(T[]? _a, T[]? _b, EqualsComparisonDelegate<T>? _equals = null)
    {
        if (_a is null || _b is null || ReferenceEquals(_a, _b) || _a.Length != _b.Length) return false;
        for (int i = 0; i < _a.Length; i++)
        {
            if (_a[i] is null && _b[i] is null) continue;
            if (_a[i] is null || _b[i] is null || !(_equals?.Invoke(_a[i], _b[i]) ?? _a[i]!.Equals(_b[i]))) return false;
        }
        return true;
    }

    /// <summary>The text, or the best available replacement.</summary>
    string GetSanitisedText()
    {
        var loc = new LocStruct(new LocID(assignedLocHashId), locSubstituteStrings, highlightedTextColours);
        if (LocManager.TryGetTextViaLocHashID(loc, out string text) == LocManager.LocStatus.Success) return text;
        Debug.LogError($"'{Name}' => {text}", this);
#if DEBUG
        ForceTextExpansion();
        return text;
#else
        return LocManager.TryGetTextViaLocHashID(loc, LocLanguages.English, out text) == LocManager.LocStatus.Success ? text : "";
#endif
    }

    // Revealing the text gradually.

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

    /// <summary>Setting it hides the text and reveals it again, or shows all of it at once.</summary>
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

    /// <summary>How to split a text that doesn't fit its label into pages.</summary>
    public struct CulledTextResolutionChart
    {
        public string fullTextToBeDisplayed;

        /// <summary>The part that fitted, even if it ends mid-word.</summary>
        public string textThatWasDisplayed;

        /// <summary>The part to show now, which ends with a whole word.</summary>
        public string suggestedTextToDisplayThisRound;

        /// <summary>The rest, for the next page; empty if everything fits.</summary>
        public string suggestedTextToDisplayNextRound;
    }

    public enum CulledTextStates { HasNoCulledText, HasCulledText }

    public delegate bool EqualsComparisonDelegate<in T>(T _a, T _b);

    /// <summary>How fast letters appear.</summary>
    public enum FadeInSpeeds { Normal, Slow, Fast, Instant }

    /// <summary>Whether letters appear one after another, or fade in.</summary>
    public enum FadeInTypes { Typewriter, Fade }

    public enum TextStates { FadingIn, AllTextShown }

    /// <summary>Whether the text comes from the tables or was set directly.</summary>
    public enum TextUsageTypes { IsUsingLocString, WasSetDirectly }
}
