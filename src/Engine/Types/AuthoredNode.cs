using System.Globalization;
using System.Xml;
using System.Xml.Linq;
using Newtonsoft.Json;

namespace Engine;

/// <summary>A value as written in XML or JSON, with its place in the file: a text, a list or a record.</summary>
sealed class AuthoredNode(string file, int line, string name)
{
    public string File { get; } = file;

    public int Line { get; } = line;

    /// <summary>The field, key, attribute or element that holds the value.</summary>
    public string Name { get; } = name;

    /// <summary>The value of a text, number or boolean; null for lists, records and null itself.</summary>
    public string? Text { get; private set; }

    public bool IsNull { get; private set; }

    /// <summary>The value's class, if the file names one.</summary>
    public string? ClassName { get; private set; }

    public List<AuthoredNode> Members { get; } = [];

    public List<AuthoredNode> Items { get; } = [];

    public bool IsXml { get; private init; }

    public AuthoredNode? Member(string name) => Members.Find(m => m.Name == name);

    /// <summary>The same value without one of its members.</summary>
    public AuthoredNode Without(string member)
    {
        var rest = new AuthoredNode(File, Line, Name) { IsXml = IsXml, ClassName = ClassName };
        rest.Members.AddRange(Members.Where(m => m.Name != member));
        rest.Items.AddRange(Items);
        return rest;
    }

    public ContentException Fault(string fault) => new(fault, File, Line);

    public static AuthoredNode OfText(string text, string file, int line, string name) =>
        new(file, line, name) { Text = text, IsXml = true };

    /// <exception cref="ContentException">The text isn't valid JSON.</exception>
    public static AuthoredNode FromJson(string json, string file)
    {
        using var reader = new JsonTextReader(new StringReader(json)) { DateParseHandling = DateParseHandling.None };
        try
        {
            Advance(reader);
            var root = FromJson(reader, file, "");
            while (reader.Read())
                if (reader.TokenType != JsonToken.Comment)
                    throw new JsonReaderException("Something follows the end of the record.", "", reader.LineNumber, 0, null);
            return root;
        }
        catch (JsonReaderException error)
        {
            throw new ContentException($"This isn't valid JSON. {error.Message}", file, error.LineNumber, error);
        }
    }

    static AuthoredNode FromJson(JsonTextReader reader, string file, string name)
    {
        var node = new AuthoredNode(file, reader.LineNumber, name);
        switch (reader.TokenType)
        {
            case JsonToken.StartObject:
                for (Advance(reader); reader.TokenType != JsonToken.EndObject; Advance(reader))
                {
                    string member = (string)reader.Value!;
                    if (node.Member(member) != null) throw new ContentException($"{member} is written twice.", file, reader.LineNumber);
                    Advance(reader);
                    var value = FromJson(reader, file, member);
                    if (member == "class") node.ClassName = value.Text;
                    else node.Members.Add(value);
                }
                break;
            case JsonToken.StartArray:
                for (Advance(reader); reader.TokenType != JsonToken.EndArray; Advance(reader)) node.Items.Add(FromJson(reader, file, name));
                break;
            case JsonToken.Null or JsonToken.Undefined:
                node.IsNull = true;
                break;
            case JsonToken.Boolean:
                node.Text = (bool)reader.Value! ? "true" : "false";
                break;
            default:
                node.Text = Convert.ToString(reader.Value, CultureInfo.InvariantCulture) ?? "";
                break;
        }
        return node;
    }

    static void Advance(JsonTextReader reader)
    {
        do
            if (!reader.Read()) throw new JsonReaderException("The file ends too early.", "", reader.LineNumber, reader.LinePosition, null);
        while (reader.TokenType == JsonToken.Comment);
    }

    /// <summary>Attributes and child elements are members; child elements are items as well, named after their class.</summary>
    public static AuthoredNode FromXml(XElement element, string file)
    {
        var node = new AuthoredNode(file, LineOf(element), element.Name.LocalName) { IsXml = true };
        foreach (var attribute in element.Attributes())
        {
            if (attribute.Name == "class") node.ClassName = attribute.Value;
            else node.Members.Add(OfText(attribute.Value, file, LineOf(attribute), attribute.Name.LocalName));
        }
        foreach (var child in element.Elements())
        {
            var item = FromXml(child, file);
            node.Items.Add(item);
            node.Members.Add(item);
        }
        if (!element.HasElements && !element.HasAttributes) node.Text = element.Value.Trim();
        return node;
    }

    public static int LineOf(IXmlLineInfo place) => place.HasLineInfo() ? place.LineNumber : 0;
}
