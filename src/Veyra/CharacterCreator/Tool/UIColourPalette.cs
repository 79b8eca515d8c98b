using Newtonsoft.Json;
using Veyra.UI;

namespace Veyra.CharacterCreator;

public sealed class ColourPalette : SettingsAsset
{
    sealed record Stored(string? paletteName, List<Color>? colours);

    public string paletteName = "";
    public List<Color> colours = [];

    public bool SaveToJSON(string path) =>
        CharacterCreatorMenu.Instance.WriteFile(path, JsonConvert.SerializeObject(new Stored(paletteName, colours)));

    /// <summary>False if there is no readable file, in which case the palette is unchanged. An empty file means no colours.</summary>
    public bool LoadFromJSON(string path)
    {
        if (!File.Exists(path)) return false;
        try
        {
            var stored = JsonConvert.DeserializeObject<Stored>(File.ReadAllText(path));
            (paletteName, colours) = (stored?.paletteName ?? paletteName, stored?.colours ?? []);
            return true;
        }
        catch (Exception error) when (error is JsonException or IOException or UnauthorizedAccessException)
        {
            EngineLog.Error($"The palette {path} can't be read: {error}");
            return false;
        }
    }
}

/// <summary>The fixed palettes, and below them the author's own, which stays on this device.</summary>
public sealed class UIColourPalette : UICharacterCustomisationComponentBase
{
    [Authored] SceneObject content = null!, tPaletteItem = null!;
    [Authored] ColourPalette customPalette = null!;
    [Authored] List<ColourPalette> colourPalettes = [];

    /// <summary>Below the tool's data folder.</summary>
    [Authored] string JSONRuntimePath = "";

    UIColourPaletteItem customitem = null!;

    string FilePath => Path.Combine(AppFolders.Data, JSONRuntimePath);

    public void Initialise()
    {
        // The asset only provides the initial colours.
        customPalette = (ColourPalette)customPalette.Copy();
        customPalette.LoadFromJSON(FilePath);
        foreach (var palette in colourPalettes) Spawn().Initialise(palette, editable: false);
        (customitem = Spawn()).Initialise(customPalette, editable: true);
    }

    public void AddToCustomPalette(Color colour)
    {
        customPalette.colours.Add(colour);
        KeepCustomPalette();
    }

    public void RemoveFromCustomPalette(Color colour)
    {
        if (customPalette.colours.Remove(colour)) KeepCustomPalette();
    }

    void KeepCustomPalette()
    {
        customitem.Initialise(customPalette, editable: true);
        customPalette.SaveToJSON(FilePath);
    }

    UIColourPaletteItem Spawn() => tPaletteItem.Instantiate(content).GetComponent<UIColourPaletteItem>()!;
}

/// <summary>One palette: its name and its colours.</summary>
public sealed class UIColourPaletteItem : UICharacterCustomisationComponentBase
{
    [Authored] Label title = null!;
    [Authored] SceneObject tColourItem = null!;

    readonly List<ColourItem> items = [];

    public void Initialise(ColourPalette palette, bool editable)
    {
        title.Text = palette.paletteName;
        items.Fill(palette.colours.Count, tColourItem, Object);
        foreach (var (item, colour) in items.Zip(palette.colours)) item.Initialise(colour, editable);
    }
}

/// <summary>A click selects its colour; a right click removes it from the author's own palette.</summary>
public sealed class ColourItem : Button
{
    bool editable;

    Graphic Swatch => GetComponent<Graphic>()!;

    public void Initialise(Color colour, bool editable) => (Swatch.Color, this.editable) = (colour, editable);

    public override void Click() => GetComponentInParent<UIColourSelector>()!.Select(Swatch.Color);

    /// <summary>The interface only reports clicks of the primary button.</summary>
    protected override void Update()
    {
        if (!IsHovered) return;
        if (Input.WasPointerPressed(PointerButton.Middle)) Click();
        else if (editable && Input.WasPointerPressed(PointerButton.Secondary))
            GetComponentInParent<UIColourPalette>()!.RemoveFromCustomPalette(Swatch.Color);
    }
}
