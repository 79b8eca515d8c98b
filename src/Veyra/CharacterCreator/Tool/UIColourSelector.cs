using System.Numerics;
using SkiaSharp;

namespace Veyra.CharacterCreator;

/// <summary>Selects a colour with the picker or from palettes, and reports each change. It opens as it was last used.</summary>
public sealed class UIColourSelector : UICharacterCustomisationComponentBase
{
    public enum UIColourMode { Palette, Picker }

    [Authored] UIColourMode mode = UIColourMode.Picker;
    [Authored] UIColourPalette colourPalette = null!;
    [Authored] UIColourPicker colourPicker = null!;

    Color selectedColour;
    Action<Color>? onColourChanged;

    public void Initialise() => colourPalette.Initialise();

    public void Show(Color colour, Action<Color>? onColourChanged)
    {
        (selectedColour, this.onColourChanged) = (colour, onColourChanged);
        SetMode(mode);
    }

    public void SetMode(UIColourMode mode)
    {
        this.mode = mode;
        colourPalette.Object.SetActive(this.mode == UIColourMode.Palette);
        colourPicker.Object.SetActive(this.mode == UIColourMode.Picker);
        colourPicker.Show(selectedColour);
    }

    /// <summary>Called by both views.</summary>
    public void Select(Color colour)
    {
        if (colour == selectedColour) return;
        selectedColour = colour;
        onColourChanged?.Invoke(colour);
    }

    public void UI_ShowColourPalette() => SetMode(UIColourMode.Palette);

    public void UI_ShowColourPicker() => SetMode(UIColourMode.Picker);

    public void UI_AddCurrentToPalette() => colourPalette.AddToCustomPalette(selectedColour);
}

/// <summary>A square of saturation and brightness, a slider for the hue, and a field for the colour's code.</summary>
public sealed class UIColourPicker : Component, IPointerPressHandler, IDragHandler
{
    [Authored] UIColourSelector selector = null!;
    [Authored] Graphic colourPreview = null!;
    [Authored] Slider hueSlider = null!;

    /// <summary>The square, and the marker in it.</summary>
    [Authored] RectTransform palette = null!, picker = null!;

    /// <summary>Shades the square from the pure hue to white; black is drawn over it.</summary>
    [Authored] Shape hueShade = null!;
    [Authored] InputField hexInputField = null!;

    /// <summary>Saturation and brightness.</summary>
    Vector2 pickerPos;
    bool isPicking;

    public void Show(Color colour)
    {
        SetPos(colour);
        hexInputField.SetWithoutNotify(colour.WithAlpha(1).ToString());
    }

    /// <summary>Takes the colour from the slider and the marker.</summary>
    public void UI_SetColour()
    {
        var colour = FromHsv(hueSlider.Value, pickerPos);
        Paint(colour);
        hexInputField.SetWithoutNotify(colour.ToString());
        selector.Select(colour);
    }

    /// <summary>Reads RGB, RGBA, RRGGBB or RRGGBBAA, and ignores anything else.</summary>
    public void UI_InputColour()
    {
        string digits = hexInputField.Value.Trim().TrimStart('#');
        if (!hexInputField.Value.StartsWith('#')) hexInputField.SetWithoutNotify("#" + digits);
        if (digits.Length is 3 or 4) digits = string.Concat(digits.Select(digit => new string(digit, 2)));
        if (!Color.TryParse(digits, out var colour)) return;
        SetPos(colour);
        selector.Select(colour);
    }

    public void OnPointerDown(PointerEvent pointer)
    {
        isPicking = palette.Rect.Contains(pointer.PositionIn(palette));
        OnDrag(pointer);
    }

    public void OnDrag(PointerEvent pointer)
    {
        if (!isPicking) return;
        pickerPos = Vector2.Clamp((pointer.PositionIn(palette) - palette.Rect.Min) / palette.Rect.Size, Vector2.Zero, Vector2.One);
        UI_SetColour();
    }

    public void OnPointerUp(PointerEvent pointer) { }

    public void OnDragBegin(PointerEvent pointer) { }

    public void OnDragEnd(PointerEvent pointer) { }

    void SetPos(Color colour)
    {
        colour.ToSkia().ToHsv(out float degrees, out float saturation, out float brightness);
        pickerPos = new Vector2(saturation, brightness) / 100;
        hueSlider.SetWithoutNotify(degrees / 360);
        Paint(colour);
    }

    void Paint(Color colour)
    {
        (colourPreview.Color, hueShade.Color) = (colour, FromHsv(hueSlider.Value, Vector2.One));
        picker.AnchorMin = picker.AnchorMax = pickerPos;
    }

    /// <summary>Rounded to steps of 1/255, as stored in the files.</summary>
    static Color FromHsv(float hue, Vector2 place) => Color.FromSkia(SKColor.FromHsv(hue % 1 * 360, place.X * 100, place.Y * 100));
}
