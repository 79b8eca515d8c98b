using System.Reflection;

namespace Engine;

/// <summary>A clip's track, bound to one animator.</summary>
abstract class BoundTrack
{
    /// <summary>Saves the field's current value, to blend from it.</summary>
    public abstract void BeginBlend();

    /// <summary>Sets the field to its value at a time.</summary>
    /// <param name="weight">Below 1, how far the field has moved from the value that <see cref="BeginBlend"/> saved.</param>
    public abstract void Apply(float time, float weight);

    /// <summary>Restores the value that the field had before any animation.</summary>
    public abstract void Restore();
}

/// <summary>Keys of a field made of numbers, with interpolation between them.</summary>
/// <param name="part">The index of the only number to change, such as the y of a vector; -1 changes all.</param>
sealed class NumberTrack(ClipTarget target, int part, ClipKey<float[]>[] keys) : ClipTrack(target)
{
    readonly NumberField field = NumberField.Of(target.Field);

    public override BoundTrack Bind(SceneObject at) => new Bound(this, Target.Find(at));

    void Evaluate(float time, Span<float> into)
    {
        int next = 0;
        while (next < keys.Length && keys[next].Time <= time) next++;
        if (next == 0 || next == keys.Length)
        {
            keys[next == 0 ? 0 : next - 1].Value.CopyTo(into);
            return;
        }
        var from = keys[next - 1];
        var to = keys[next];
        float progress = Eases.Apply(to.Ease, (time - from.Time) / (to.Time - from.Time));
        for (int i = 0; i < from.Value.Length; i++) into[i] = from.Value[i] + (to.Value[i] - from.Value[i]) * progress;
    }

    sealed class Bound : BoundTrack
    {
        readonly NumberTrack track;
        readonly object owner;
        readonly float[] authored, blendFrom;

        public Bound(NumberTrack track, object owner)
        {
            this.track = track;
            this.owner = owner;
            authored = new float[track.field.Count];
            blendFrom = new float[track.field.Count];
            track.field.Read(owner, authored);
        }

        bool IsGone => owner is EngineObject { IsDestroyed: true } or Transform { Object.IsDestroyed: true };

        public override void BeginBlend()
        {
            if (!IsGone) track.field.Read(owner, blendFrom);
        }

        public override void Apply(float time, float weight)
        {
            if (IsGone) return;
            Span<float> values = stackalloc float[track.field.Count], keyed = stackalloc float[track.field.Count];
            track.Evaluate(time, keyed);
            int part = track.Part;
            if (part < 0) keyed.CopyTo(values);
            else
            {
                track.field.Read(owner, values);
                values[part] = keyed[0];
            }
            if (weight < 1)
                for (int i = 0; i < values.Length; i++)
                    if (part < 0 || part == i) values[i] = blendFrom[i] + (values[i] - blendFrom[i]) * weight;
            track.field.Write(owner, values);
        }

        public override void Restore()
        {
            if (IsGone) return;
            if (track.Part < 0) { track.field.Write(owner, authored); return; }
            Span<float> values = stackalloc float[track.field.Count];
            track.field.Read(owner, values);
            values[track.Part] = authored[track.Part];
            track.field.Write(owner, values);
        }
    }

    int Part => part;
}

/// <summary>Keys of a field that can't be interpolated: pictures, texts, booleans, integers.</summary>
sealed class StepTrack(ClipTarget target, ClipKey<object?>[] keys) : ClipTrack(target)
{
    public override BoundTrack Bind(SceneObject at) => new Bound(this, Target.Find(at));

    int KeyAt(float time)
    {
        int key = 0;
        while (key + 1 < keys.Length && keys[key + 1].Time <= time) key++;
        return key;
    }

    object? Read(object owner) => Target.Field is FieldInfo field ? field.GetValue(owner) : ((PropertyInfo)Target.Field).GetValue(owner);

    void Write(object owner, object? value)
    {
        if (owner is SceneObject thing && Target.Field.Name == nameof(SceneObject.ActiveSelf)) thing.SetActive((bool)value!);
        else if (Target.Field is FieldInfo field) field.SetValue(owner, value);
        else ((PropertyInfo)Target.Field).SetValue(owner, value, BindingFlags.DoNotWrapExceptions, null, null, null);
    }

    sealed class Bound(StepTrack track, object owner) : BoundTrack
    {
        readonly object? authored = track.Read(owner);
        int shown = -1;

        bool IsGone => owner is EngineObject { IsDestroyed: true } or Transform { Object.IsDestroyed: true };

        public override void BeginBlend() => shown = -1;

        public override void Apply(float time, float weight)
        {
            int key = track.KeyAt(time);
            if (key == shown || IsGone) return;
            shown = key;
            track.Write(owner, track.Key(key));
        }

        public override void Restore()
        {
            shown = -1;
            if (!IsGone) track.Write(owner, authored);
        }
    }

    object? Key(int index) => keys[index].Value;
}

/// <summary>A clip's event, bound to one animator.</summary>
readonly record struct BoundEvent(float Time, Action Run);
