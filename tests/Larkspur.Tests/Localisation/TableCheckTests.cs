using Engine;
using Engine.Tests;

namespace Larkspur.Tests.Localisation;

public sealed class TableCheckTests() : ContentTest(typeof(Larkspur.Localisation.LocManager).Assembly)
{
    [Fact]
    public void The_content_check_reports_every_error_in_a_text_table_with_its_line()
    {
        Write("texts/catalogue.json", """{ "labels": { "Texts": ["*"] } }""");
        Write("texts/all.tsv", string.Join("\n",
            "<id>\tEnglish\tFrench\tGerman\tItalian\tSpanish",
            "Good\t{0}[0]{/} {name} <b>x</b>\t{name} {0}[0]{/}\t<b>[0]</b> {0}{/}{name}\t[0]{0}{name}{/}\t[0]{0}{name}{/}",
            "",
            "Retry\ta\tb\tc\t\te",
            "#479196852\ta\tb\tc\td\te",
            "Lives\t[0]\t[1]\t[0]\t[0]\t[0]",
            "Open\t{shake}a{/shake}\t{shake}a{/shake}\t{shake}a\t{shake}a{/shake}\t{shake}a{/shake}"));
        Write("screen.xml", """<Object rect="fill"><Label /><UILocLabelTextMesh text="Opne" /></Object>""");
        Assert.Equal(
            [
                "screen.xml(1): No table has the text Opne. Did you mean Open? Add a row for it to a table in content/texts.",
                "texts/all.tsv(4): Retry has no text in Italian.",
                "texts/all.tsv(5): #479196852 has a row already, called Retry.",
                "texts/all.tsv(6): Lives has different placeholders in French than in English.",
                "texts/all.tsv(7): Open has \"{shake}\" without its other half in German.",
            ],
            ContentCheck.Run().Select(f => f.Message));
    }
}
