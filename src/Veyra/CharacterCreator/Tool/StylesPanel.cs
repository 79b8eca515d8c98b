using Larkspur.Localisation;
using Veyra.UI;
using static Veyra.CharacterCreator.CharacterCreatorConfig;
using static Veyra.CharacterCreator.CharacterCustomisationConsts;
using static Veyra.CharacterCreator.JsonSaveDataClasses;

namespace Veyra.CharacterCreator;

/// <summary>Holds the styles file, and shows a row for each slot of a collection.</summary>
public sealed class StylesPanel : UICharacterCustomisationComponentBase
{
    [Authored] SceneObject stylesCategoryHierarchyParentObjRef = null!, stylesCategoryHierarchyTemplateRef = null!;
    [Authored] ScrollView scrollView = null!;

    readonly List<StylesCategoryHierarchy> existingStylesHierarchies = [];

    [NotAuthored] public StylesSaveDataClassPerRig SaveData { get; private set; } = new();

    [NotAuthored] public StyleNames Names { get; private set; } = null!;

    IEnumerable<StyleCustomisationItemsContents> AllStyles =>
        SaveData.saveDataPerRig.Values.SelectMany(rig => rig.stylesContentsSaveData.stylesPerCustomisationCategory.Values)
            .SelectMany(styles => styles);

    public void Initialise()
    {
        LoadSaveData();
        Names = new();
    }

    public void LoadSaveData()
    {
        bool isNew = !File.Exists(FullPathToCreatorStylesJsonFile);
        SaveData = Menu.ReadFile<StylesSaveDataClassPerRig>(FullPathToCreatorStylesJsonFile);
        foreach (var rig in AllRigTypes) SaveData.saveDataPerRig.TryAdd(rig.ToString(), new());
        if (isNew) SaveChanges();
    }

    public void SaveChanges() => Menu.WriteFile(FullPathToCreatorStylesJsonFile, CreatorFiles.Write(SaveData));

    public StylesSaveDataClass StylesOf(string rigId) => SaveData.saveDataPerRig[rigId];

    /// <summary>A slot that one row colours isn't coloured by the rows below it.</summary>
    public void Show(CustomisationCategoriesForCollection data)
    {
        var (slots, coloured) = (data.CustomisationCategories, new List<string>());
        existingStylesHierarchies.Fill(slots.Count, stylesCategoryHierarchyTemplateRef, stylesCategoryHierarchyParentObjRef);
        foreach (var (row, slot) in existingStylesHierarchies.Zip(slots))
        {
            row.Show(slot, coloured);
            coloured.AddRange(row.CustomisationCategoriesToColour);
        }
        scrollView.VerticalNormalizedPosition = 1;
    }

    public void Hide() => existingStylesHierarchies.ForEach(row => row.Object.SetActive(false));

    /// <summary>Why the game or its server would reject a style in the file; null if they wouldn't.</summary>
    public string? FindFault(StyleCustomisationItemsContents style)
    {
        string id = style.GetStyleId();
        if (AllStyles.Count(other => other.GetStyleId() == id) > 1) return $"There is a style {id} already. Choose another skin.";
        if (style.currencyCost < 0) return "A price can't be below 0.";
        bool isForStars = style is { currencyCost: > 0, currencyType: "STARS" };
        return isForStars ? "The wardrobe takes no stars. Choose COINS, or COIN TOKENS for credits." : null;
    }

    /// <summary>What is left to do for the style's twin on the other rig; null if nothing.</summary>
    public string? FindRemark(StyleCustomisationItemsContents style)
    {
        string id = CharacterCustomisationService.GetUnisexOptionVariant(style.GetStyleId());
        if (AllStyles.FirstOrDefault(other => other.GetStyleId() == id) is not { } twin) return null;
        string price = PeopleCheck.PriceOf(twin);
        return price == PeopleCheck.PriceOf(style) ? null : $"One purchase also buys {id}, which is {price}. Give both the same price.";
    }
}

/// <summary>The table of style names. Styles with the same English name share a row.</summary>
public sealed class StyleNames
{
    const string IdPrefix = "Style_";

    /// <summary>An id and a text in each language, English first. The first row names the columns.</summary>
    readonly List<string[]> rows =
    [
        .. CharacterCreatorMenu.Instance.ReadText(FilePath).Split(['\r', '\n'], StringSplitOptions.RemoveEmptyEntries)
            .Select(line => line.Split('\t')),
    ];

    static string FilePath => Path.Combine(ContentCatalogue.Base, "texts", "styles.tsv");

    /// <summary>A name in each language; empty if the table doesn't have it.</summary>
    public string[] Find(int locId) => rows.Skip(1).FirstOrDefault(row => LocIdOf(row) == locId)?[1..] ?? [];

    /// <inheritdoc cref="Find(int)"/>
    public string[] Find(string english) => RowOf(english)?[1..] ?? [];

    /// <summary>Writes a name to the table and returns its loc id, or null if that fails. Empty translations become the English.</summary>
    public int? Store(string[] texts)
    {
        var row = RowOf(texts[0]);
        string[] stored = [row?[0] ?? NewId(texts[0]), .. texts.Select(text => text.Length > 0 ? text : texts[0])];
        if (row?.SequenceEqual(stored) == true) return LocIdOf(row);
        List<string[]> changed = row is null ? [.. rows, stored] : rows.ConvertAll(other => other == row ? stored : other);
        if (!CharacterCreatorMenu.Instance.WriteFile(FilePath, string.Concat(changed.Select(cells => string.Join('\t', cells) + "\n"))))
            return null;
        rows.Clear();
        rows.AddRange(changed);
        return LocIdOf(stored);
    }

    string[]? RowOf(string english) => rows.Skip(1).FirstOrDefault(row => row.ElementAtOrDefault(1) == english);

    /// <summary>"Velvet coat" gives "Style_VelvetCoat".</summary>
    internal static string UsualId(string english)
    {
        var words = english.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(word => char.ToUpperInvariant(word[0]) + word[1..]);
        return IdPrefix + string.Concat(string.Concat(words).Where(char.IsAsciiLetterOrDigit));
    }

    string NewId(string english)
    {
        string stem = UsualId(english), id = stem;
        for (int number = 2; Find(LocID.HashOf(id)).Length > 0; number++) id = stem + number;
        return id;
    }

    static int LocIdOf(string[] row) => LocID.HashOf(row[0]);
}
