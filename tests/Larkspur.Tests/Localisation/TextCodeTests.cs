using Engine;
using Larkspur.Localisation;

namespace Larkspur.Tests.Localisation;

public sealed class TextCodeTests : LocalisationTest
{
    sealed class Naming : TextMeshEffect
    {
        public string Words = "";
        public override void ApplyEffect(TextLayout textInfo, int start, int end) => Parts.Add((Code, start, end));
        public override string ReplacementString() => Words;
        public override string ReplacementString(string parameter) => Words + parameter;
        public static readonly List<(string, int, int)> Parts = [];
    }

    static Naming Effect(string code, string words = "", bool bold = false)
    {
        var effect = SettingsAsset.Create<Naming>();
        effect.Words = words;
        foreach (var (field, value) in (ReadOnlySpan<(string, object)>)[("code", code), ("bold", bold)])
            AuthoredMembers.Of(typeof(Naming)).Get(field).Set(effect, value);
        return effect;
    }

    static UILocLabelTextMesh Show(string text, params TextMeshEffect[] effects)
    {
        var label = Label<UILocLabelTextMesh>();
        var set = SettingsAsset.Create<TextMeshEffectSet>();
        set.Effects = [.. effects];
        AuthoredMembers.Of(typeof(UILocLabelTextMesh)).Get("textMeshEffects").Set(label, set);
        label.SetTextDirectly(text);
        return label;
    }

    [Theory]
    [InlineData("Hello {Shake}there{/shake}!", "Hello there!", "shake 6-11")]
    [InlineData("Hi {strong}there{/strong}, {shake}you{/shake}", "Hi <b>there</b>, you", "shake 10-13, strong 3-8")]
    [InlineData("{name} {shake}runs{/shake}", "Ann runs", "shake 4-8, name 0-3")]
    [InlineData("{shake}{name}{/shake} and {name:e}", "Ann and Anne", "shake 0-3, name 0-3, name 8-12")]
    [InlineData("{name}{shake}!{/shake}", "Ann!", "shake 3-4, name 0-3")]
    [InlineData("{shake}a{shake}b{/shake}{/shake}", "ab", "shake 0-2, shake 1-2")]
    [InlineData("{loop}?", "{loop}{loop}?", "loop 0-0")]      // inserted text isn't parsed for codes
    public void Text_codes_are_replaced_by_words_or_mark_parts_for_effects(string written, string shown, string parts)
    {
        Naming.Parts.Clear();
        var label = Show(written, Effect("shake"), Effect("name", "Ann"), Effect("strong", bold: true), Effect("loop", "{loop}{loop}"));
        Assert.Equal(shown, label.TextMesh!.Text);
        Step();
        Assert.Equal(parts, string.Join(", ", Naming.Parts.Select(p => $"{p.Item1} {p.Item2}-{p.Item3}")));
    }

    [Fact]
    public void An_unclosed_text_code_throws_and_an_unknown_one_is_logged()
    {
        var label = Show("", Effect("name", "x"));
        Assert.Throws<FormatException>(() => label.SetTextDirectly("{name:oh"));
        label.SetTextDirectly("{unknown}");
        Assert.StartsWith("May not have successfully replaced all text tags", Log[^1].Message);
    }

    [Theory]
    [InlineData("The quick brown fox", "The quick", "brown fox")]
    [InlineData("The {shake}quick brown{/shake} fox", "The {shake}quick{/shake}", "{shake}brown{/shake} fox")]
    [InlineData("<b>The quick</b> {shake}brown{/shake} fox", "<b>The quick</b>", "{shake}brown{/shake} fox")]
    public void A_text_split_into_pages_breaks_at_words_and_keeps_its_codes_paired(string text, string now, string next)
    {
        var label = Show(text, Effect("shake"));
        var mesh = label.TextMesh!;
        mesh.Alignment = TextAlignment.Left;
        mesh.Overflow = TextOverflow.Truncate;
        float line = mesh.PreferredSize.Y;
        mesh.Object.Rect!.SizeDelta = new(1000, line * 1.2f);
        mesh.Text = mesh.Text.Replace(" brown", "\nbrown");      // the line break simulates a narrow page
        var chart = label.GetCulledTextResolutionChart();
        Assert.Equal((now, next), (chart.suggestedTextToDisplayThisRound, chart.suggestedTextToDisplayNextRound));
        Assert.Equal(text, chart.fullTextToBeDisplayed);
    }
}
