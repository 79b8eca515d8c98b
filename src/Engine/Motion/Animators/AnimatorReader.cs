using System.Xml;
using System.Xml.Linq;

namespace Engine;

/// <summary>
/// Turns an animator's XML into its controller. A complete example:
/// <code>
/// &lt;Animator start="Off"&gt;
///   &lt;Bool name="Enabled" /&gt; &lt;Int name="Location" value="2" /&gt; &lt;Float name="Scale" /&gt; &lt;Trigger name="Flash" /&gt;
///   &lt;State name="Off"&gt; &lt;Go to="On" when="Enabled and Location = 2" /&gt; &lt;/State&gt;
///   &lt;State name="On" clip="Show" speed="1"&gt; &lt;Go to="Off" when="not Enabled" after="1" blend="0.1" /&gt; &lt;/State&gt;
///   &lt;Any&gt; &lt;Go to="On" when="Flash" /&gt; &lt;/Any&gt;
///   &lt;Clip name="Show" seconds="0.32" loops="false"&gt;
///     &lt;Keys of="Panel" field="Transform.LocalScale" ease="OutQuad"&gt;
///       &lt;Key at="0" value="0.8 0.8 1" /&gt; &lt;Key at="0.32" value="1 1 1" /&gt;
///     &lt;/Keys&gt;
///     &lt;Keys of="Panel/Title" field="active"&gt; &lt;Key at="0.1" value="true" /&gt; &lt;/Keys&gt;
///     &lt;Event at="0.32" call="AnimEvent_OnShown" /&gt;
///   &lt;/Clip&gt;
/// &lt;/Animator&gt;
/// </code>
/// A state without the attribute "clip" plays the clip that has its name, if there is one.
/// </summary>
sealed class AnimatorReader(string file)
{
    readonly List<AnimatorParameter> parameters = [];
    readonly List<AnimationClip> clips = [];
    readonly List<string> states = [];

    public AnimatorController Read(string text)
    {
        var root = ContentXml.Read(text, file);
        return At(root, () => ReadRoot(root));
    }

    AnimatorController ReadRoot(XElement root)
    {
        if (root.Name != "Animator") throw new ContentException($"An animator must begin with <Animator>, not <{root.Name}>.");
        Allow(root, ["start"], ["Bool", "Int", "Float", "Trigger", "State", "Any", "Clip"]);
        foreach (var element in root.Elements()) At(element, () => ReadDeclaration(element));
        if (states.Count == 0) throw new ContentException("The animator has no <State>.");
        var known = root.Elements("State").Select(e => At(e, () => ReadState(e))).ToArray();
        var fromAny = root.Elements("Any").SelectMany(ReadWays).ToArray();
        string name = Path.GetFileName(file).Split('.')[0];
        return new(name, [.. parameters], known, fromAny, [.. clips], root.Attribute("start") is { } start ? StateCalled(start.Value) : 0);
    }

    /// <summary>Reads parameters, clips and the names of states first, so that everything can refer to them from anywhere.</summary>
    bool ReadDeclaration(XElement element)
    {
        switch (element.Name.LocalName)
        {
            case "State": AddUnique(states, Text(element, "name"), "state", s => s); break;
            case "Clip": AddUnique(clips, ReadClip(element), "clip", c => c.Name); break;
            case "Any": break;
            case var kind:
                Allow(element, ["name", "value"], []);
                AddUnique(parameters, ReadParameter(element, Enum.Parse<AnimatorParameterKind>(kind)), "parameter", p => p.Name);
                break;
        }
        return true;
    }

    static AnimatorParameter ReadParameter(XElement element, AnimatorParameterKind kind)
    {
        float start = kind is AnimatorParameterKind.Bool or AnimatorParameterKind.Trigger
            ? Value(element, "value", false) ? 1 : 0
            : Value(element, "value", 0f);
        return new(Text(element, "name"), kind, start);
    }

    AnimatorState ReadState(XElement element)
    {
        Allow(element, ["name", "clip", "speed"], ["Go"]);
        string name = Text(element, "name");
        var clip = clips.Find(c => c.Name == (element.Attribute("clip")?.Value ?? name));
        if (clip is null && element.Attribute("clip") is { } missing)
            throw new ContentException(
                $"There is no clip called {missing.Value}.{NearestName.Suggest(missing.Value, clips.Select(c => c.Name))}");
        return new(name, clip, Value(element, "speed", 1f), [.. ReadWays(element)]);
    }

    IEnumerable<AnimatorTransition> ReadWays(XElement from)
    {
        Allow(from, ["name", "clip", "speed"], ["Go"]);
        return from.Elements("Go").Select(e => At(e, () =>
        {
            Allow(e, ["to", "when", "after", "blend"], []);
            var conditions = e.Attribute("when") is { } when ? when.Value.Split(" and ").Select(ReadCondition).ToArray() : [];
            float? after = e.Attribute("after") is null ? null : Value(e, "after", 0f);
            if (conditions.Length == 0 && after is null)
                throw new ContentException("<Go> needs \"when\" or \"after\": without either, its state would never be seen.");
            return new AnimatorTransition(StateCalled(Text(e, "to")), conditions, after, Value(e, "blend", 0f));
        }));
    }

    /// <summary>"Enabled", "not Enabled", "Location = 2", "Scale > 0.5". Names may contain spaces.</summary>
    AnimatorCondition ReadCondition(string text)
    {
        string rest = text.Trim();
        bool isNegated = rest.StartsWith("not ", StringComparison.Ordinal);
        if (isNegated) rest = rest[4..].TrimStart();
        var fitting = parameters.Select(p => p.Name).Where(n => rest == n || rest.StartsWith(n + " ", StringComparison.Ordinal));
        string name = fitting.MaxBy(n => n.Length) ?? "";
        int at = parameters.FindIndex(p => p.Name == name);
        if (at < 0)
        {
            string asked = rest.Split(' ')[0];
            throw new ContentException(
                $"There is no parameter called {asked}.{NearestName.Suggest(asked, parameters.Select(p => p.Name))}");
        }
        var words = rest[name.Length..].Split(' ', StringSplitOptions.RemoveEmptyEntries);
        bool isSwitch = parameters[at].Kind is AnimatorParameterKind.Bool or AnimatorParameterKind.Trigger;
        if (isSwitch && words.Length == 0)
            return new(at, !isNegated && parameters[at].Kind == AnimatorParameterKind.Trigger, AnimatorComparison.Equal, isNegated ? 0 : 1);
        AnimatorComparison? comparison = words.Length != 2 || isSwitch || isNegated ? null : words[0] switch
        {
            "=" => AnimatorComparison.Equal,
            "!=" => AnimatorComparison.NotEqual,
            ">" => AnimatorComparison.Above,
            "<" => AnimatorComparison.Below,
            _ => null,
        };
        if (comparison is null)
            throw new ContentException($"\"{text.Trim()}\" isn't a condition: "
                + $"write {(isSwitch ? $"\"{name}\" or \"not {name}\"" : $"\"{name}\", then =, !=, > or &lt;, then a number")}.");
        return new(at, false, comparison.Value, (float)TextValue.Parse(words[1], typeof(float))!);
    }

    int StateCalled(string name)
    {
        int at = states.IndexOf(name);
        return at >= 0 ? at : throw new ContentException($"There is no state called {name}.{NearestName.Suggest(name, states)}");
    }

    static void AddUnique<T>(List<T> known, T added, string kind, Func<T, string> nameOf)
    {
        if (known.Exists(k => nameOf(k) == nameOf(added))) throw new ContentException($"There are two {kind}s called {nameOf(added)}.");
        known.Add(added);
    }

    /// <summary>Adds the element's place to any fault within it.</summary>
    T At<T>(XElement element, Func<T> read)
    {
        try { return read(); }
        catch (ContentException error) { throw error.At(file, LineOf(element)); }
    }

    static int LineOf(XElement element) => ((IXmlLineInfo)element).LineNumber;

    static string Text(XElement element, string attribute) =>
        element.Attribute(attribute)?.Value ?? throw new ContentException($"<{element.Name}> lacks \"{attribute}\".");

    static T Value<T>(XElement element, string attribute, T missing) =>
        element.Attribute(attribute) is { } found ? (T)TextValue.Parse(found.Value, typeof(T))! : missing;

    void Allow(XElement element, string[] attributes, string[] children)
    {
        foreach (var attribute in element.Attributes())
            if (!attributes.Contains(attribute.Name.LocalName))
                throw new ContentException(
                    $"<{element.Name}> has no \"{attribute.Name}\".{NearestName.Suggest(attribute.Name.LocalName, attributes)}");
        foreach (var child in element.Elements())
            if (!children.Contains(child.Name.LocalName))
                throw new ContentException(
                    $"<{element.Name}> can't contain <{child.Name}>.{NearestName.Suggest(child.Name.LocalName, children)}",
                    file, LineOf(child));
    }

    AnimationClip ReadClip(XElement element)
    {
        Allow(element, ["name", "seconds", "loops"], ["Keys", "Event"]);
        var tracks = element.Elements("Keys").Select(e => At(e, () => ReadTrack(e))).ToArray();
        var events = element.Elements("Event").Select(e => At(e, () =>
        {
            Allow(e, ["at", "call"], []);
            return new ClipEvent(Value(e, "at", 0f), Text(e, "call"), file, LineOf(e));
        })).OrderBy(e => e.Time).ToArray();
        float last = element.Descendants().Select(e => Value(e, "at", 0f)).DefaultIfEmpty().Max();
        float length = Value(element, "seconds", last);
        if (length < last) throw new ContentException($"The clip ends after {length} seconds, before its last key or event at {last}.");
        return new(Text(element, "name"), length, Value(element, "loops", false), tracks, events);
    }

    ClipTrack ReadTrack(XElement element)
    {
        Allow(element, ["of", "field", "ease"], ["Key"]);
        if (!element.HasElements) throw new ContentException("<Keys> needs a <Key>.");
        string field = Text(element, "field");
        var words = field.Split('.');
        string path = element.Attribute("of")?.Value ?? "";
        int line = LineOf(element);
        var active = typeof(SceneObject).GetProperty(nameof(SceneObject.ActiveSelf))!;
        if (field.Equals("active", StringComparison.OrdinalIgnoreCase))
            return new StepTrack(new(path, typeof(SceneObject), active, file, line), ReadKeys(element, e => ReadValue(e, typeof(bool))));
        if (words.Length is not (2 or 3))
            throw new ContentException($"\"{field}\" isn't a field: write its class too, as in Transform.LocalScale, or write \"active\".");
        var owner = OwnerCalled(words[0]);
        var member = AuthoredMembers.Of(owner).Get(words[1]);
        var target = new ClipTarget(path, owner, member.Member, file, line);
        if (words.Length == 2)
            return NumberField.Fits(member.Type)
                ? new NumberTrack(target, -1, ReadKeys(element, e => NumberField.Of(member.Member).Split(ReadValue(e, member.Type)!)))
                : new StepTrack(target, ReadKeys(element, e => ReadValue(e, member.Type)));
        int part = NumberField.Fits(member.Type) ? NumberField.FindPart(member.Type, words[2]) : -1;
        if (part < 0) throw new ContentException($"{words[0]}.{member.Name} has no part called {words[2]}."
            + (NumberField.Fits(member.Type) ? $" It has {string.Join(", ", NumberField.PartNames(member.Type))}." : ""));
        return new NumberTrack(target, part, ReadKeys(element, e => new[] { (float)ReadValue(e, typeof(float))! }));
    }

    ClipKey<T>[] ReadKeys<T>(XElement element, Func<XElement, T> read)
    {
        var usual = Value(element, "ease", Ease.Linear);
        var keys = element.Elements("Key").Select(e => At(e, () =>
        {
            Allow(e, ["at", "value", "ease"], []);
            var ease = Value(e, "ease", usual);
            if (ease is Ease.AnimationCurve or Ease.Custom || !Enum.IsDefined(ease))
                throw new ContentException($"Keys can't use the easing {ease}.");
            return new ClipKey<T>(Value(e, "at", 0f), read(e), ease);
        })).ToArray();
        for (int i = 1; i < keys.Length; i++)
            if (keys[i].Time <= keys[i - 1].Time) throw new ContentException("The keys must be in order of time.");
        return keys;
    }

    /// <summary>Values that can't be written as text are other content: pictures, settings.</summary>
    static object? ReadValue(XElement key, Type type)
    {
        string value = Text(key, "value");
        if (TextValue.CanParse(Nullable.GetUnderlyingType(type) ?? type)) return TextValue.Parse(value, type);
        return value.Length == 0 ? null : ContentCatalogue.LoadReferred(value, type);
    }

    static Type OwnerCalled(string name) => name switch
    {
        nameof(Transform) => typeof(Transform),
        nameof(RectTransform) => typeof(RectTransform),
        nameof(SceneObject) => typeof(SceneObject),
        _ => TypeCatalogue.Find(name, typeof(Component)),
    };
}

/// <summary>Reads animators from their files.</summary>
public sealed class AnimatorLoader() : ContentLoader<AnimatorController>(".animator.xml")
{
    protected override AnimatorController Load(ContentFile file) => new AnimatorReader(file.Path).Read(file.ReadText());
}

/// <summary>Checks that each template has the objects, fields and methods that its animators name.</summary>
sealed class AnimatorCheck : IContentCheck
{
    public IEnumerable<ContentException> Check()
    {
        var faults = new List<ContentException>();
        foreach (var template in ContentCheck.FindTemplates())
            foreach (var animator in template.GetComponentsInChildren<Animator>(includeInactive: true))
                foreach (var clip in animator.Controller?.Clips ?? [])
                {
                    foreach (var track in clip.Tracks) Try(faults, () => track.Target.Find(animator.Object));
                    foreach (var moment in clip.Events) Try(faults, () => moment.Bind(animator.Object));
                }
        return faults;
    }

    static void Try(List<ContentException> faults, Func<object> find)
    {
        try { find(); }
        catch (ContentException fault) { faults.Add(fault); }
    }
}
