using System.Globalization;

namespace Engine;

/// <summary>Where the player left the window: its place and size on the desktop while it is neither maximised nor full.</summary>
readonly record struct WindowPlace(int X, int Y, int Width, int Height, bool IsMaximised, bool IsFullScreen)
{
    const string Key = "Window.Place";

    public static WindowPlace? Load()
    {
        var parts = Preferences.GetText(Key).Split(' ');
        var numbers = new int[6];
        if (parts.Length != numbers.Length) return null;
        for (int i = 0; i < numbers.Length; i++)
            if (!int.TryParse(parts[i], NumberStyles.Integer, CultureInfo.InvariantCulture, out numbers[i])) return null;
        return numbers[2] > 0 && numbers[3] > 0 ? new(numbers[0], numbers[1], numbers[2], numbers[3], numbers[4] != 0, numbers[5] != 0) : null;
    }

    public void Save() => Preferences.SetText(Key, string.Create(CultureInfo.InvariantCulture, $"{X} {Y} {Width} {Height} {(IsMaximised ? 1 : 0)} {(IsFullScreen ? 1 : 0)}"));
}
