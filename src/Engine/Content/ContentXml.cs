using System.Xml;
using System.Xml.Linq;

namespace Engine;

/// <summary>Reads the XML of templates, animators and drawings.</summary>
static class ContentXml
{
    /// <summary>Everything that reads these trees is recursive, and a stack overflow can't be caught.</summary>
    public const int DeepestNesting = 64;

    /// <summary>The root element. It and everything below it have line numbers.</summary>
    /// <exception cref="ContentException">The text isn't valid XML, or is nested too deeply.</exception>
    public static XElement Read(string text, string path)
    {
        try
        {
            using var xml = XmlReader.Create(new StringReader(text));
            while (xml.Read()) CheckNesting(xml, path);
            return XDocument.Parse(text, LoadOptions.SetLineInfo).Root!;
        }
        catch (XmlException error) { throw new ContentException($"This isn't valid XML. {error.Message}", path, error.LineNumber, error); }
    }

    public static void CheckNesting(XmlReader xml, string path)
    {
        if (xml.Depth > DeepestNesting) throw Fault(xml, path, $"Elements are nested more than {DeepestNesting} deep: flatten them.");
    }

    /// <summary>A fault at the current line.</summary>
    public static ContentException Fault(XmlReader xml, string path, string fault) => new(fault, path, ((IXmlLineInfo)xml).LineNumber);
}
