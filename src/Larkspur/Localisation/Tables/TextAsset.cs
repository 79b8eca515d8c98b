using Engine;

namespace Larkspur.Localisation;

/// <summary>The text of a table, with the name that messages call it by.</summary>
public sealed record TextAsset(string Name, string Text)
{
    public static TextAsset Load(string _address) => new(NameOf(_address), ContentCatalogue.Load<string>(_address));

    public static async Task<TextAsset> LoadAsync(string _address) => new(NameOf(_address), await ContentCatalogue.LoadAsync<string>(_address));

    static string NameOf(string _address) => _address[(_address.LastIndexOf('/') + 1)..];
}
