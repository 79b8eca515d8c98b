using System.Xml.Linq;

namespace Engine;

sealed partial class AnimatorReader
{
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
        if (field.Equals("active", StringComparison.OrdinalIgnoreCase))
            return new StepTrack(new(path, typeof(SceneObject), typeof(SceneObject).GetProperty(nameof(SceneObject.ActiveSelf))!, file, line), ReadKeys(element, e => ReadValue(e, typeof(bool))));
        if (words.Length is not (2 or 3)) throw new ContentException($"\"{field}\" names no field: write its class as well, as in Transform.LocalScale, or \"active\".");
        var owner = OwnerCalled(words[0]);
        var member = AuthoredMembers.Of(owner).Get(words[1]);
        var target = new ClipTarget(path, owner, member.Member, file, line);
        if (words.Length == 2)
            return NumberField.Fits(member.Type)
                ? new NumberTrack(target, -1, ReadKeys(element, e => NumberField.Of(member.Member).Split(ReadValue(e, member.Type)!)))
                : new StepTrack(target, ReadKeys(element, e => ReadValue(e, member.Type)));
        int part = NumberField.Fits(member.Type) ? NumberField.FindPart(member.Type, words[2]) : -1;
        if (part < 0) throw new ContentException($"{words[0]}.{member.Name} has no number called {words[2]}.{(NumberField.Fits(member.Type) ? $" It has {string.Join(", ", NumberField.PartNames(member.Type))}." : "")}");
        return new NumberTrack(target, part, ReadKeys(element, e => new[] { (float)ReadValue(e, typeof(float))! }));
    }

    ClipKey<T>[] ReadKeys<T>(XElement element, Func<XElement, T> read)
    {
        var usual = Value(element, "ease", Ease.Linear);
        var keys = element.Elements("Key").Select(e => At(e, () =>
        {
            Allow(e, ["at", "value", "ease"], []);
            var ease = Value(e, "ease", usual);
            if (ease is Ease.AnimationCurve or Ease.Custom || !Enum.IsDefined(ease)) throw new ContentException($"Keys can't be eased by {ease}.");
            return new ClipKey<T>(Value(e, "at", 0f), read(e), ease);
        })).ToArray();
        for (int i = 1; i < keys.Length; i++)
            if (keys[i].Time <= keys[i - 1].Time) throw new ContentException("The keys are not in the order of their times.");
        return keys;
    }

    /// <summary>Whatever can't be written as a text is other content: pictures, settings.</summary>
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
