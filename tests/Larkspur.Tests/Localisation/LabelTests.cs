using Larkspur.Localisation;

namespace Larkspur.Tests.Localisation;

public sealed class LabelTests : LocalisationTest
{
    [Fact]
    public void Labels_follow_the_language_but_text_set_directly_stays()
    {
        var rich = Label<UILocLabelTextMesh>();
        var plain = Label<UILocLabelText>("Guest");
        var direct = Label<UILocLabelTextMesh>("Guest");
        rich.Set("Hello", [new LocSubstring(new LocID("Guest"))]);
        direct.SetTextDirectly("Ines");
        Assert.Equal("Hello guest!", rich.TextMesh!.Text);

        Assert.True(LocManager.SetLanguage(LocLanguages.German).IsCompletedSuccessfully);
        Assert.Equal("Hallo Gast!", rich.TextMesh.Text);
        Assert.Equal("Gast", plain.TextLabel!.Text);
        Assert.Equal("Ines", direct.TextMesh!.Text);

        direct.AssignedLocID = "Guest";
        Assert.Equal("Gast", direct.TextMesh.Text);
    }

    [Fact]
    public void The_typewriter_effect_shows_one_letter_after_another()
    {
        var label = Label<UILocLabelTextMesh>("Guest");
        label.FadeInSpeed = UILocLabelBase.FadeInSpeeds.Slow;
        Step(1, 0);
        label.TextState = UILocLabelBase.TextStates.FadingIn;
        int heard = 0;
        label.OnCharacterFadeIn += () => heard++;
        Step(3, 0.1f);
        Assert.Equal([255, 255, 255, 0, 0], Alphas(label));
        Assert.Equal(3, heard);
        Step(4, 0.1f);
        Assert.Equal(UILocLabelBase.TextStates.AllTextShown, label.TextState);
        Assert.Equal([255, 255, 255, 255, 255], Alphas(label));
    }

    [Fact]
    public void An_empty_label_finishes_its_typewriter_effect_at_once()
    {
        var label = Label<UILocLabelTextMesh>();
        label.TextState = UILocLabelBase.TextStates.FadingIn;
        Step(1, 0);
        Assert.Equal(UILocLabelBase.TextStates.AllTextShown, label.TextState);
    }

    static int[] Alphas(UILocLabelTextMesh label) =>
        [.. label.TextMesh!.Layout.Characters.ToArray().Select(c => (int)(label.TextMesh.Layout.VertexColors[c.FirstVertex] >> 24))];
}
