using Newtonsoft.Json;
using Veyra.UI;

namespace Veyra.CharacterCreator;

public sealed class ColourPalette : SettingsAsset
{
    sealed record Stored(string? paletteName, List<Color>? colours);

    public string paletteName = "";
    public List<Color> colours = [];

    public bool SaveToJSON(string _path) =>
        CharacterCreatorMenu.Instance.WriteFile(_path, JsonConvert.SerializeObject(new Stored(paletteName, colours)));

    /// <summary>False, with the palette as it was, where there is no file that can be read. An empty file holds no colours.</summary>
    public bool LoadFromJSON(string _path)
    {
        if (!File.Exists(_path)) return false;
        try
        {
            var stored = JsonConvert.DeserializeObject<Stored>(File.ReadAllText(_path));
            (paletteName, colours) = (stored?.paletteName ?? paletteName, stored?.colours ?? []);
            return true;
        }
        catch (Exception error) when (error is JsonException or IOException or UnauthorizedAccessException)
        {
            EngineLog.Error($"The palette {_path} can't be read: {error}");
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
        // The asset only says what it begins with.
        customPalette = (ColourPalette)customPalette.Copy();
        customPalette.LoadFromJSON(FilePath);
        foreach (var palette in colourPalettes) Spawn().Initialise(palette, _editable: false);
        (customitem = Spawn()).Initialise(customPalette, _editable: true);
    }

    public void AddToCustomPalette(Color _colour)
    {
        customPalette.colours.Add(_colour);
        KeepCustomPalette();
    }

    public void RemoveFromCustomPalette(Color _colour)
    {
        if (customPalette.colours.Remove(_colour)) KeepCustomPalette();
    }

    void KeepCustomPalette()
    {
        customitem.Initialise(customPalette, _editable: true);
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

    public void Initialise(ColourPalette _palette, bool _editable)
    {
        title.Text = _palette.paletteName;
        items.Fill(_palette.colours.Count, tColourItem, Object);
        foreach (var (item, colour) in items.Zip(_palette.colours)) item.Initialise(colour, _editable);
    }
}

/// <summary>A click chooses its colour; a right click takes it out of the author's own palette.</summary>
public sealed class ColourItem : Button
{
    bool editable;

    Graphic Swatch => GetComponent<Graphic>()!;

    public void Initialise(Color _colour, bool _editable) => (Swatch.Color, editable) = (_colour, _editable);

    public override void Click() => GetComponentInParent<UIColourSelector>()!.Select(Swatch.Color);

    /// <summary>The interface hands out the first button only.</summary>
    protected override void Update()
    {
        if (!IsHovered) return;
        if (Input.WasPointerPressed(PointerButton.Middle)) Click();
        else if (editable && Input.WasPointerPressed(PointerButton.Secondary))
            GetComponentInParent<UIColourPalette>()!.RemoveFromCustomPalette(Swatch.Color);
    }
}
