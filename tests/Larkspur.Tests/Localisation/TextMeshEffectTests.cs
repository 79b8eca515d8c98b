using Engine;
using Larkspur.Localisation;

namespace Larkspur.Tests.Localisation;

public sealed class TextMeshEffectTests : LarkspurTest
{
    static T Create<T>(params (string Field, object Value)[] fields) where T : TextMeshEffect, new()
    {
        var effect = SettingsAsset.Create<T>();
        foreach (var (field, value) in fields) AuthoredMembers.Of(typeof(T)).Get(field).Set(effect, value);
        return effect;
    }

    static TextLayout LayOut(string text)
    {
        var label = new SceneObject("label", isInterface: true).AddComponent<Label>();
        label.Text = text;
        return label.LayOut();
    }

    [Fact]
    public void A_colour_effect_keeps_the_transparency_of_each_letter()
    {
        var text = LayOut("ab c");
        for (int i = 0; i < 4; i++) text.VertexColors[i] = TextMeshEffect.SetColourAlphaOnly(text.VertexColors[i], 128);
        uint untouched = text.VertexColors[text.Characters[3].FirstVertex];
        Create<ColourTextMeshEffect>(("colour", new Color(1, 0, 0))).ApplyEffect(text, 0, 3);
        Assert.Equal(0x800000FFu, text.VertexColors[0]);
        Assert.Equal(0xFF0000FFu, text.VertexColors[4]);
        Assert.Equal(untouched, text.VertexColors[text.Characters[3].FirstVertex]);
        Create<ColourTextMeshEffect>().ApplyEffect(text, 2, 99);      // a range that extends beyond the text
    }

    [Fact]
    public void A_shake_effect_moves_each_letter_without_drifting_away()
    {
        var text = LayOut("ab");
        var still = text.Vertices.ToArray();
        Create<ShakeTextMeshEffect>().ApplyEffect(text, 0, 2);
        for (int i = 0; i < still.Length; i++) Assert.True((text.Vertices[i] - still[i]).Length() < 1e-3f);

        var shake = Create<ShakeTextMeshEffect>(("shakeFrequency", 7.3f), ("shakeAmplitude", 2f));
        for (int i = 0; i < 200; i++)
        {
            Step(1, 0.017f);
            shake.ApplyEffect(text, 0, 2);
            Assert.InRange((text.Vertices[0] - still[0]).Length(), 0, 2.9f);
        }
        Assert.NotEqual(text.Vertices[0] - still[0], text.Vertices[4] - still[4]);
    }

    [Fact]
    public void A_size_effect_spreads_and_grows_its_letters()
    {
        var text = LayOut("ab");
        var letter = text.Characters[1];
        Create<TextSizeMeshEffect>(("textScale", 2f)).ApplyEffect(text, 1, 2);
        float width = text.Vertices[7].X - text.Vertices[4].X, centre = (text.Vertices[7].X + text.Vertices[4].X) / 2;
        Assert.Equal((letter.Right - letter.Left) * 4, width, 3);
        Assert.Equal(letter.Left + letter.Right, centre, 3);
    }
}
