using System.Xml;

namespace Engine;

/// <summary>
/// The elements of a drawing, and which of them its use elements repeat. The library copies a part for every use, so a short file
/// can expand to a tree that it would never finish.
/// </summary>
sealed class VectorParts(string path)
{
    /// <summary>Including all copies.</summary>
    const int MostElements = 200_000;

    const string LinkNamespace = "http://www.w3.org/1999/xlink";

    readonly Dictionary<string, Part> byId = [];

    /// <summary>The latest element at each depth, the root first.</summary>
    readonly List<Part> open = [];

    /// <summary>Adds the current node, if it is an element.</summary>
    public void Add(XmlReader xml)
    {
        if (xml.NodeType != XmlNodeType.Element) return;
        string? address = xml.LocalName == "use" ? xml.GetAttribute("href") ?? xml.GetAttribute("href", LinkNamespace) : null;
        var part = new Part(((IXmlLineInfo)xml).LineNumber, address?.TrimStart('#'));
        if (xml.GetAttribute("id") is { } id) byId.TryAdd(id, part);
        open.RemoveRange(xml.Depth, open.Count - xml.Depth);
        if (open.Count > 0) open[^1].Children.Add(part);
        open.Add(part);
    }

    /// <exception cref="ContentException">With every use expanded, the drawing is too deep or too large.</exception>
    public void CheckUses() => CountElements(open[0], 0);

    int CountElements(Part part, int depth)
    {
        if (depth > ContentXml.DeepestNesting)
            throw Fault(part, $"With its use elements, the drawing is nested more than {ContentXml.DeepestNesting} deep: flatten it.");
        int count = 1;
        if (part.UsedId is not null && byId.TryGetValue(part.UsedId, out var used)) count += CountElements(used, depth + 1);
        foreach (var child in part.Children)
        {
            count += CountElements(child, depth + 1);
            if (count > MostElements) throw Fault(part, $"This part adds up to more than {MostElements} elements: use fewer copies.");
        }
        return count;
    }

    ContentException Fault(Part part, string fault) => new(fault, path, part.Line);

    sealed record Part(int Line, string? UsedId)
    {
        public List<Part> Children { get; } = [];
    }
}
