using System.Globalization;

namespace Engine;

/// <summary>The animations of skeletons. Each is a sum of clips, so that a smile, a pose and a breath are written only once.</summary>
public sealed class SkeletonMotions : SettingsAsset
{
    public sealed class Clip
    {
        /// <summary>
        /// "head" rotates that bone clockwise, in degrees. "head.x" and "head.y" move it; "head.tall" stretches it and its children by a
        /// fraction; "head.long" stretches the bone alone, while its children keep their size.
        /// </summary>
        public Dictionary<string, Keys> Bones = [];

        /// <summary>An empty value leaves the switch as earlier clips set it.</summary>
        public Dictionary<string, Keys> Switches = [];

        /// <summary>
        /// If above 0, the clip repeats after so many seconds by the skeleton's own clock, whatever animation it is part of: breathing
        /// continues through a change of mood. Otherwise it starts with its animation, which lasts until the last key of such clips.
        /// </summary>
        public float Cycle;

        /// <summary>Replaces what earlier clips do to its bones, instead of adding to it.</summary>
        public bool Replaces;

        /// <summary>Switches that keep their values from the previous animation: a gesture leaves the face alone.</summary>
        public string[] Keeps = [];
    }

    /// <summary>A constant value, or "second:value" for each key: "0:0 0.3:-24 2:0".</summary>
    public sealed class Keys
    {
        internal float[] Times = [];
        internal string[] Values = [];

        public static Keys Parse(string text)
        {
            var keys = text.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(key => key.Split(':')).ToList();
            float[] times = [.. keys.Select(key => key.Length > 1 ? Number(key[0]) : 0)];
            if (keys.Count == 0 || times.Zip(times.Skip(1)).Any(pair => pair.First >= pair.Second))
                throw new ContentException($"\"{text}\" aren't keys: write one value, or second:value pairs in order of time.");
            return new() { Times = times, Values = [.. keys.Select(key => key[^1])] };
        }

        internal static float Number(string text) =>
            float.TryParse(text, CultureInfo.InvariantCulture, out float number)
                ? number
                : throw new ContentException($"\"{text}\" isn't a number.");
    }

    public Dictionary<string, Clip> Clips = [];

    /// <summary>The names of each animation's clips, separated by spaces.</summary>
    public Dictionary<string, string> Animations = [];

    /// <summary>Every animation also exists with each of these suffixes, with these clips on top.</summary>
    public Dictionary<string, string> Endings = [];

    /// <summary>How many seconds an animation lasts if its clips don't determine it.</summary>
    public float UsualSeconds = 1;

    internal IEnumerable<SkeletonMotion> Build(SkeletonRig rig, string prefix)
    {
        var bound = Clips.ToDictionary(clip => clip.Key, clip => Bind(clip.Key, clip.Value, rig));
        BoundClip Find(string name) =>
            bound.GetValueOrDefault(name)
                ?? throw new ContentException($"There is no clip \"{name}\".{NearestName.Suggest(name, bound.Keys)}");
        foreach (var (ending, more) in Endings.Prepend(new("", "")))
            foreach (var (name, clips) in Animations)
            {
                string[] names = $"{clips} {more}".Split(' ', StringSplitOptions.RemoveEmptyEntries);
                yield return new(prefix + name + ending, [.. names.Select(Find)], UsualSeconds);
            }
    }

    BoundClip Bind(string name, Clip? clip, SkeletonRig rig)
    {
        if (clip is not { Bones: { } bones, Switches: { } switches, Keeps: not null })
            throw ContentCheck.FaultOf(Clips, $"The clip {name}, or a part of it, is empty: write {{ }} if that is intended.");
        if (bones.Concat(switches).FirstOrDefault(entry => entry.Value is not { Times.Length: > 0 }).Key is { } target)
            throw ContentCheck.FaultOf(clip, $"The clip {name} has no keys for {target}: write one value, or second:value for each.");
        try { return new(clip, rig); }
        catch (ContentException fault) { throw ContentCheck.FaultOf(clip, $"The clip {name}: {fault.Fault}"); }
    }
}

/// <summary>One animation of a skeleton.</summary>
public sealed class SkeletonMotion
{
    readonly BoundClip[] clips;

    internal SkeletonMotion(string name, BoundClip[] clips, float usualSeconds)
    {
        (Name, this.clips) = (name, clips);
        float longest = clips.Select(clip => clip.Seconds).DefaultIfEmpty().Max();
        Duration = longest > 0 || clips.Length == 0 ? longest : usualSeconds;
    }

    public string Name { get; }

    /// <summary>In seconds.</summary>
    public float Duration { get; }

    /// <param name="clock">The skeleton's own time, by which cycles run.</param>
    internal void Apply(SkeletonPose pose, float time, double clock)
    {
        foreach (var clip in clips) clip.Apply(pose, clip.Cycle > 0 ? (float)(clock % clip.Cycle) : time);
    }

    /// <summary>Updates the lasting switch values of the previous animation to those of this one.</summary>
    internal void Hold(string?[] switches)
    {
        for (int i = 0; i < switches.Length; i++)
            if (!Keeps(i)) switches[i] = null;
        foreach (var clip in clips) clip.Hold(switches);
    }

    bool Keeps(int index)
    {
        foreach (var clip in clips)
            if (clip.Keeps.Contains(index)) return true;
        return false;
    }
}

/// <summary>A clip bound to the bones and switches of a rig by their indices.</summary>
sealed class BoundClip
{
    readonly (int Bone, int Channel, float[] Times, float[] Values)[] bones;
    readonly (int Switch, float[] Times, string[] Values)[] switches;
    readonly bool replaces;

    public BoundClip(SkeletonMotions.Clip clip, SkeletonRig rig)
    {
        bones = [.. clip.Bones.Select(entry => Bind(entry.Key, entry.Value, rig))];
        switches = [.. clip.Switches.Select(entry => (rig.IndexOfSwitch(entry.Key), entry.Value.Times, entry.Value.Values))];
        (Cycle, replaces, Keeps) = (clip.Cycle, clip.Replaces, [.. clip.Keeps.Select(rig.IndexOfSwitch)]);
        Seconds = Cycle > 0 ? 0 : clip.Bones.Values.Concat(clip.Switches.Values).Select(keys => keys.Times[^1]).DefaultIfEmpty().Max();
    }

    public float Cycle { get; }

    public float Seconds { get; }

    public int[] Keeps { get; }

    public void Apply(SkeletonPose pose, float time)
    {
        if (replaces)
            foreach (var track in bones) pose.Of(track.Bone).Clear();
        foreach (var (bone, channel, times, values) in bones)
        {
            int key = KeyAt(times, time);
            float value = values[Math.Max(key, 0)];
            if (key >= 0 && key < times.Length - 1)
            {
                // Cosine easing between keys, so that nothing starts or stops with a jerk.
                float share = (time - times[key]) / (times[key + 1] - times[key]);
                value = float.Lerp(value, values[key + 1], (1 - MathF.Cos(share * MathF.PI)) / 2);
            }
            pose.Of(bone)[channel] += value;
            pose.Weights[bone] = 1;
        }
        foreach (var (index, times, values) in switches)
            if (KeyAt(times, time) is >= 0 and int key && values[key].Length > 0) pose.Switches[index] = values[key];
    }

    public void Hold(string?[] lasting)
    {
        foreach (var (index, times, values) in switches)
            if (times is [0]) lasting[index] = values[0];
    }

    /// <summary>The index of the last key at or before a time; -1 before the first.</summary>
    static int KeyAt(float[] times, float time)
    {
        int key = times.Length - 1;
        while (key >= 0 && times[key] > time) key--;
        return key;
    }

    static (int, int, float[], float[]) Bind(string target, SkeletonMotions.Keys keys, SkeletonRig rig)
    {
        string[] words = target.Split('.');
        int channel = words.Length == 1 ? SkeletonPose.Turn : words[1] switch
        {
            "x" => SkeletonPose.X,
            "y" => SkeletonPose.Y,
            "tall" => SkeletonPose.Tall,
            "long" => SkeletonPose.Long,
            _ => throw new ContentException($"A clip can't change \"{target}\": after the bone's name, write x, y, tall, long or nothing."),
        };
        return (rig.IndexOfBone(words[0]), channel, keys.Times, [.. keys.Values.Select(SkeletonMotions.Keys.Number)]);
    }
}
