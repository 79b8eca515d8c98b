using Engine;
using Engine.Tests;
using Larkspur.Localisation;
using static Larkspur.Localisation.LocalisationTextDisplayStyleTypes;

namespace Larkspur.Tests.Localisation;

public sealed class LanguageTests : ContentTest
{
    const string Table = "<id>\tEnglish\tFrench\tGerman\tItalian\tSpanish\nHi\te\tf\tg\ti\ts\n";

    public LanguageTests() : base(typeof(LocManager).Assembly)
    {
        Write("texts/Loc_Strings.tsv", Table);
        Write("texts/catalogue.json", """{ "keys": { "Loc_Strings": "Loc_Strings" } }""");
        Write("fonts.json", """
            { "assets": { "Own": { "class": "FontAsset" }, "Latin": { "class": "FontAsset" },
              "Title": { "class": "FontAsset" }, "Line": { "class": "TextMaterial" } } }
            """);
        Write("languages.xml", $"""
            <Object><LocManager><locLanguageToLocStyleTypesDict>
              <Item key="English">{Style("Default", "fonts/Own")}</Item>
              <Item key="French">{Style("Default", "fonts/Latin")}{Style("Header3", "fonts/Title")}</Item>
              <Item key="Spanish">{Style("Default", "fonts/Latin")}</Item>
            </locLanguageToLocStyleTypesDict></LocManager></Object>
            """);
    }

    static string Style(string name, string font) =>
        $"""
        <Item key="{name}"><richTextFontInfo richTextFontSizePercentage="0.55">
          <font assetsKey="{font}" /><strokedMaterial assetsKey="fonts/Line" />
        </richTextFontInfo></Item>
        """;

    static LocManager Open(string template = "languages") =>
        ContentCatalogue.Load<SceneObject>(template).Instantiate().GetComponent<LocManager>()!;

    static void Change(LocLanguages language) => LocManager.SetLanguage(language).GetAwaiter().GetResult();

    static Label Show(LocalisationTextDisplayStyleTypes style)
    {
        var place = new SceneObject("label", isInterface: true);
        var drawn = place.AddComponent<Label>();
        drawn.FontSize = 50;
        var label = place.AddComponent<UILocLabelTextMesh>();
        label.AssignedFontStyle = style;
        label.Set("Hi");
        return drawn;
    }

    [Fact]
    public void Changing_the_language_loads_its_fonts_and_releases_the_previous_ones()
    {
        var manager = Open();
        LocManager.StaticInitialise();
        Change(LocLanguages.French);
        Label title = Show(Header3), text = Show(Body);
        Assert.Equal(("f", 27f, "Title", "Line"), (title.Text, title.FontSize, title.Font!.Name, title.TextMaterial!.Name));
        var latin = text.Font;
        var titleFont = manager.GetTextMeshLocDisplayStyleInfo(Header3)!.font;

        Change(LocLanguages.Spanish);
        Assert.Equal(("s", true, true), (title.Text, ReferenceEquals(latin, text.Font), ReferenceEquals(latin, title.Font)));
        Assert.Null(titleFont.RuntimeAsset);

        // Without fonts of its own a language may use English ones, but only while they are loaded.
        Change(LocLanguages.German);
        Assert.Same(manager.GetTextMeshLocDisplayStyleInfoOrDefault(LocLanguages.English, Default),
            manager.GetTextMeshLocDisplayStyleInfoOrDefault(Header3));
        Assert.Equal(("g", 50f, null, null), (title.Text, title.FontSize, title.Font, title.TextMaterial));
    }

    [Theory]
    [InlineData(3, "AllLanguages", LocLanguages.Italian)]
    [InlineData(3, "EnglishOnly", LocLanguages.English)]
    [InlineData(3, "EnglishOnlyDuringLiveRelease", LocLanguages.English)]
    public void The_game_starts_in_the_saved_language_unless_only_English_is_allowed(int stored, string mode, LocLanguages expected)
    {
        Write("mode.xml", $"""<Object><LocManager><locManagerSettings EnglishOnlyMode="{mode}" /></LocManager></Object>""");
        Open("mode");
        Preferences.SetInt(LocManager.SelectedLanguagePlayerPrefKey, stored);
        Write("service.xml", """
            <Object><LocalisationService addressesForIndividualLocTables="texts/Gone, texts/Loc_Strings" /></Object>
            """);
        var service = ContentCatalogue.Load<SceneObject>("service").Instantiate().GetComponent<LocalisationService>()!;
        Background.RunsInline = true;
        service.InitEssentials().GetAwaiter().GetResult();
        Assert.True(service.LocalisationInitialised);
        Assert.Equal(expected, LocManager.CurrentLanguage);
        Assert.Equal(stored, Preferences.GetInt(LocManager.SelectedLanguagePlayerPrefKey));
        Assert.Equal("LocalisationService@ There is no table of texts at texts/Gone", Assert.Single(Log).Message);
    }

    [Fact]
    public void Texts_needed_before_start_up_come_from_the_built_in_table()
    {
        Open();
        Preferences.SetInt(LocManager.SelectedLanguagePlayerPrefKey, (int)LocLanguages.German);
        Assert.Equal("g", Show(Default).Text);
        Assert.Equal(new() { [0] = 0, [new LocID("Hi")] = 1 }, LocIdsHelper.MasterLocStrings_HashValueToRowId);
    }

    [Theory]
    [InlineData("https://example.org/terms", "https://example.org/terms")]
    [InlineData("file:///etc/passwd", null)]
    [InlineData("", "https://example.org/")]
    public void A_localised_link_opens_only_web_and_mail_addresses(string address, string? opened)
    {
        Write("link.xml", """<Object><LocalisedURLOpener fallbackUrlToOpen="https://example.org/" /></Object>""");
        var link = ContentCatalogue.Load<SceneObject>("link").Instantiate().GetComponent<LocalisedURLOpener>()!;
        if (address.Length > 0) link.SetTextDirectly(address);
        string? asked = null;
        Desktop.Opener = to => (asked = to.AbsoluteUri) != null;
        try { link.OpenURL(); }
        finally { Desktop.Opener = null; }
        Assert.Equal(opened, asked);
    }
}
