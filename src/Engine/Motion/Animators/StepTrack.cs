using System.Reflection;

namespace Engine;

/// <summary>Keys of a field whose values know nothing between them: pictures, texts, switches, whole numbers.</summary>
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
