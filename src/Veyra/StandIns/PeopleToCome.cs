// PENDING(people): the least of their types that the story needs; delete this file when they are there.
namespace Veyra.CharacterCreator;

public sealed class StyleData
{
    public string PurchaseCurrencyType => "CN";
    public int PurchaseCost => 0;
    public bool IsOwned() => true;
}

public static class VeyraCharacterSkinHandler
{
    public static string PlayerCharacterRigTypeId => "Female";
}

public sealed class CharacterCustomisationService : Larkspur.GameFramework.IService
{
    public static string GetUnisexOptionVariant(string name) => name;

    public bool GetStyleDataFromStyleId(string styleId, out int rig, out string categoryId, out StyleData? style)
    {
        (rig, categoryId, style) = (0, "", null);
        return false;
    }
}

public sealed class NarrativeCharactersService : Larkspur.GameFramework.IService
{
    public Task LoadAllCharacters(IEnumerable<string> characterIds, IEnumerable<string> styleIds) => Task.CompletedTask;
    public void UnloadAllCharacters() { }
}
