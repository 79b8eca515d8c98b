using System.Globalization;
using System.Numerics;

namespace Engine;

public sealed partial class RectTransform
{
    static readonly Dictionary<string, Vector2> places = new()
    {
        ["top-left"] = new(0, 1), ["top"] = new(0.5f, 1), ["top-right"] = new(1, 1),
        ["left"] = new(0, 0.5f), ["center"] = new(0.5f, 0.5f), ["right"] = new(1, 0.5f),
        ["bottom-left"] = new(0, 0), ["bottom"] = new(0.5f, 0), ["bottom-right"] = new(1, 0),
    };

    static readonly string[] spans = ["fill", "row-top", "row-center", "row-bottom", "column-left", "column-center", "column-right", "anchors"];

    /// <summary>
    /// Places the rectangle as templates describe it. Its pivot stays as it is: the side named first is what is placed.
    /// <list type="bullet">
    /// <item><c>top 0 -220 160x80</c>: its upper edge 220 below the parent's, 160 wide and 80 high. Likewise top-left, left, center …</item>
    /// <item><c>fill</c>, <c>fill 24</c>, <c>fill LEFT TOP RIGHT BOTTOM</c>: as large as the parent but for margins.</item>
    /// <item><c>row-top LEFT Y RIGHT HEIGHT</c> (row-center, row-bottom): as wide as the parent but for margins.</item>
    /// <item><c>column-left TOP X BOTTOM WIDTH</c> (column-center, column-right): as high as the parent but for margins.</item>
    /// <item><c>anchors X0 Y0 X1 Y1</c> with four optional margins: between fractions of the parent.</item>
    /// </list>
    /// </summary>
    /// <exception cref="ContentException">The description can't be read; the message says how it is written.</exception>
    public void Place(string description)
    {
        var words = description.Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries);
        if (words.Length == 0) throw new ContentException("The rectangle is empty. Write for instance \"center 0 0 200x100\" or \"fill\".");
        string kind = words[0];
        if (places.TryGetValue(kind, out var place)) { PlaceAt(place, words, description); return; }
        if (!spans.Contains(kind))
            throw new ContentException($"\"{kind}\" is no place of a rectangle.{NearestName.Suggest(kind, places.Keys.Concat(spans))}");
        var n = words[1..].Select(word => Number(word, description)).ToArray();
        if (kind is "fill")
        {
            if (n.Length is not (0 or 1 or 4)) throw Unreadable(description, "fill, fill MARGIN or fill LEFT TOP RIGHT BOTTOM");
            if (n.Length == 0) Fill();
            else if (n.Length == 1) Fill(n[0], n[0], n[0], n[0]);
            else Fill(n[0], n[1], n[2], n[3]);
        }
        else if (kind is "anchors")
        {
            if (n.Length is not (4 or 8)) throw Unreadable(description, "anchors X0 Y0 X1 Y1 LEFT TOP RIGHT BOTTOM, the last four optional");
            AnchorMin = new(n[0], n[1]);
            AnchorMax = new(n[2], n[3]);
            OffsetMin = n.Length == 8 ? new(n[4], n[7]) : Vector2.Zero;
            OffsetMax = n.Length == 8 ? new(-n[6], -n[5]) : Vector2.Zero;
        }
        else if (kind.StartsWith("row-", StringComparison.Ordinal))
        {
            if (n.Length != 4) throw Unreadable(description, $"{kind} LEFT Y RIGHT HEIGHT");
            float at = kind is "row-top" ? 1 : kind is "row-center" ? 0.5f : 0;
            AnchorMin = new(0, at);
            AnchorMax = new(1, at);
            OffsetMin = new(n[0], n[1] - at * n[3]);
            OffsetMax = new(-n[2], n[1] + (1 - at) * n[3]);
        }
        else
        {
            if (n.Length != 4) throw Unreadable(description, $"{kind} TOP X BOTTOM WIDTH");
            float at = kind is "column-right" ? 1 : kind is "column-center" ? 0.5f : 0;
            AnchorMin = new(at, 0);
            AnchorMax = new(at, 1);
            OffsetMin = new(n[1] - at * n[3], n[2]);
            OffsetMax = new(n[1] + (1 - at) * n[3], -n[0]);
        }
    }

    void PlaceAt(Vector2 place, string[] words, string description)
    {
        var size = words.Length == 4 ? words[3].Split('x') : [];
        if (size.Length != 2) throw Unreadable(description, $"{words[0]} X Y WIDTHxHEIGHT");
        var extent = new Vector2(Number(size[0], description), Number(size[1], description));
        AnchorMin = AnchorMax = place;
        SizeDelta = extent;
        AnchoredPosition = new Vector2(Number(words[1], description), Number(words[2], description)) + (pivot - place) * extent;
    }

    static float Number(string word, string description) =>
        float.TryParse(word, NumberStyles.Float, CultureInfo.InvariantCulture, out float number) && float.IsFinite(number)
            ? number
            : throw new ContentException($"\"{word}\" in the rectangle \"{description}\" is no number.");

    static ContentException Unreadable(string description, string form) => new($"The rectangle \"{description}\" is unclear. Write {form}.");
}
