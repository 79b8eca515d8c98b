using System.Runtime.InteropServices;
using Engine;
using Larkspur.LocalisationOverrides;

namespace Larkspur.Localisation;

// Codes in the text: {code}…{/code} applies an effect to a part, and a standalone {code} or {code:parameter} is replaced by computed text.
public sealed partial class UILocLabelTextMesh
{
    static readonly char[] textEffectClosingTags = ['>', '}'];

    readonly List<TextEffect> textEffects = [];
    IReadOnlyList<int>? origins;        // each shown character's position in the assigned text; null if they are the same

    /// <summary>Resolves the codes, and records which characters the effects apply to.</summary>
    /// <exception cref="FormatException">A parameter isn't closed.</exception>
    public string ParseTextEffects(string _text)
    {
        textEffects.Clear();
        origins = null;
        if (textMeshEffects.OrNull()?.Effects is not { } effects || !_text.Contains('{')) return _text;
        var text = new EffectText(_text);
        foreach (var effect in effects)
        {
            if (effect == null) Debug.LogError("Text effect in effects list is null", this);
            else Resolve(text, effect);
        }
        foreach (ref var part in CollectionsMarshal.AsSpan(textEffects))
        {
            part.StartCharacterIndex = CalculateRealIndex(text.Text, part.StartCharacterIndex);
            part.EndCharacterIndex = CalculateRealIndex(text.Text, part.EndCharacterIndex);
        }
        if (text.Text.Contains('{'))
            EngineLog.Warning(
                $"May not have successfully replaced all text tags in text: {text.Text}, using {effects.Count} effects on {Name}", this);
        origins = text.Origins;
        return text.Text;
    }

    /// <summary>Shifts the recorded ranges after a position in the text.</summary>
    public void OffsetTextEffectIndexes(int _position, int _amount)
    {
        foreach (ref var part in CollectionsMarshal.AsSpan(textEffects))
        {
            if (part.StartCharacterIndex > _position) part.StartCharacterIndex += _amount;
            if (part.EndCharacterIndex > _position) part.EndCharacterIndex += _amount;
        }
    }

    /// <summary>Whether a text contains a part at a position, ignoring the case of A to Z.</summary>
    public static bool SubStringEquals(string _text, string _part, int _offset) =>
        _offset + _part.Length <= _text.Length && System.Text.Ascii.EqualsIgnoreCase(_text.AsSpan(_offset, _part.Length), _part);

    protected override void LateUpdate()
    {
        float speed = TextFadeInSpeed;
        if (textEffects.Count == 0)
        {
            bool isRevealing = TextState == TextStates.FadingIn;
            UpdateTextFadeIn(speed);
            if (isRevealing && TextState == TextStates.FadingIn) Push();
            return;
        }
        int front = (int)MathF.Round(FadeInAmount * TextMesh!.Layout.CharacterCount);
        foreach (var part in textEffects)
            if (part.Effect.OverrideFadeInSpeed && part.StartCharacterIndex <= front && front <= part.EndCharacterIndex)
                speed = GetFadeInSpeed(part.Effect.FadeInSpeeed);
        UpdateTextFadeIn(speed);
        // After the reveal, which lays out the letters again when it ends.
        foreach (var part in textEffects) part.Effect.ApplyEffect(TextMesh.Layout, part.StartCharacterIndex, part.EndCharacterIndex);
        Push();
    }

    /// <summary>Resolves one effect's codes. Until all codes are resolved, the recorded ranges count tags, too.</summary>
    void Resolve(EffectText _text, TextMeshEffect _effect)
    {
        string bold = _effect.Bold ? "<b>" : "", italic = _effect.Italic ? "<i>" : "";
        string opening = bold + italic, closing = (_effect.Bold ? "</b>" : "") + (_effect.Italic ? "</i>" : "");
        int from = 0;
        while (FindCode(_text.Text, _effect.Code, from) is { } code)
        {
            int end;
            if (code.ClosingTag >= 0)
            {
                Replace(_text, code.ClosingTag, _effect.Code.Length + 3, "");
                Replace(_text, code.Start, code.TagLength, "");
                end = code.ClosingTag - code.TagLength;
            }
            else
            {
                string words = code.Parameter is { } parameter ? _effect.ReplacementString(parameter) : _effect.ReplacementString();
                if (string.IsNullOrEmpty(words)) return;
                Replace(_text, code.Start, code.TagLength, words);
                end = code.Start + words.Length;
                // Inserted text is never a code, even if a player's name looks like one.
                from = end + opening.Length + closing.Length;
            }
            Replace(_text, end, 0, closing);
            Replace(_text, code.Start, 0, opening);
            textEffects.Add(new() { Effect = _effect, StartCharacterIndex = code.Start, EndCharacterIndex = end + opening.Length });
        }
    }

    void Replace(EffectText _text, int _at, int _length, string _words)
    {
        _text.Replace(_at, _length, _words);
        OffsetTextEffectIndexes(_at, _words.Length - _length);
    }

    /// <summary>The first {code}…{/code}, or else the first standalone code.</summary>
    static (int Start, int TagLength, string? Parameter, int ClosingTag)? FindCode(string _text, string _code, int _from)
    {
        string plain = $"{{{_code}}}", withParameter = $"{{{_code}:", closing = $"{{/{_code}}}";
        (int Start, int TagLength, string? Parameter, int ClosingTag)? found = null;
        int depth = 0;
        for (int i = _text.IndexOf('{', _from); i >= 0; i = _text.IndexOf('{', i + 1))
        {
            bool hasParameter = SubStringEquals(_text, withParameter, i);
            if (hasParameter || SubStringEquals(_text, plain, i))
            {
                if (depth++ > 0) continue;
                int end = hasParameter ? _text.IndexOf('}', i) : i + plain.Length - 1;
                if (end < 0) throw new FormatException("Cannot find end tag for parameterized dialogue code!");
                found = (i, end + 1 - i, hasParameter ? _text[(i + withParameter.Length)..end] : null, -1);
            }
            else if (depth > 0 && SubStringEquals(_text, closing, i) && --depth == 0) return found!.Value with { ClosingTag = i };
        }
        return found;
    }

    /// <summary>How many visible characters come before a position in the text, not counting tags and codes.</summary>
    static int CalculateRealIndex(string _text, int _position)
    {
        int characters = 0;
        for (int i = 0; i < _position; i++)
        {
            if (_text[i] is '{' or '<' && _text.IndexOfAny(textEffectClosingTags, i) is > 0 and var end) i = end;
            else characters++;
        }
        return characters;
    }

    /// <summary>An effect and the laid-out characters that it applies to.</summary>
    public struct TextEffect
    {
        public TextMeshEffect Effect;
        public int StartCharacterIndex;

        /// <summary>The first character after the range.</summary>
        public int EndCharacterIndex;
    }
}
