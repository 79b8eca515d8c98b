using Engine;
using Larkspur.Localisation;

namespace Larkspur.Tests.Localisation;

/// <summary>Starts with a small table, in English.</summary>
public abstract class LocalisationTest : LarkspurTest
{
    protected const string Header = "<id>\tEnglish\tFrench\tGerman\tItalian\tSpanish\n";

    protected LocalisationTest()
    {
        new SceneObject("languages").AddComponent<LocManager>();
        LoadTables(Header +
            "Hello\tHello [0]!\tSalut [0] !\tHallo [0]!\tCiao [0]!\t¡Hola, [0]!\n" +
            "Guest\tguest\tinvité\tGast\tospite\tinvitado\n" +
            "#4000000000\tHigh\tHaut\tHoch\tAlto\tAlto\n" +
            "Half\tOnly English\n");
        Log.Clear();
    }

    protected static void LoadTables(params string[] tables) =>
        LocManager.RuntimeInitialise([.. tables.Select((text, i) => new TextAsset($"table {i}", text))]).GetAwaiter().GetResult();

    protected static T Label<T>(string text = "") where T : UILocLabelBase, new()
    {
        var place = new SceneObject("label", isInterface: true);
        place.AddComponent<Label>();
        var label = place.AddComponent<T>();
        if (text.Length > 0) label.Set(text);
        return label;
    }
}
