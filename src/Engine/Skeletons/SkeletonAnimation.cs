namespace Engine;

/// <summary>Keeps a skeleton and lets its animations run. A <see cref="SkeletonRenderer"/> on the same object shows it.</summary>
public sealed class SkeletonAnimation : Component
{
    /// <summary>People who appear together begin up to this many seconds apart, so that they don't blink as one.</summary>
    const float LongestHeadStart = 60;

    static readonly List<SkeletonAnimation> running = [], stepping = [];

    public SkeletonData? SkeletonData;

    /// <summary>Names of the skins that it wears from the start.</summary>
    public string[] InitialSkins = [];

    /// <summary>What it plays from the start, again and again.</summary>
    public string InitialAnimation = "";

    public float TimeScale = 1;

    Skeleton? skeleton;
    AnimationState? state;

    /// <summary>Null without data.</summary>
    public Skeleton? Skeleton
    {
        get
        {
            Initialise(false);
            return skeleton;
        }
    }

    /// <summary>Null without data.</summary>
    public AnimationState? State => Skeleton is null ? null : state;

    /// <summary>Makes skeleton and state of the data, if that is new or if it is told to.</summary>
    /// <exception cref="ArgumentException">The data lacks a skin or the animation to start with.</exception>
    public void Initialise(bool overwrite)
    {
        if (SkeletonData is not { } data || !overwrite && ReferenceEquals(skeleton?.Data, data)) return;
        skeleton = new(data);
        state = new(data) { Clock = Chance.Range(0f, LongestHeadStart) };
        var worn = new Skin("Initial");
        foreach (string name in InitialSkins)
            worn.AddSkin(data.FindSkin(name) ?? throw new ArgumentException($"{data.Name} has no skin {name}."));
        skeleton.SetSkin(worn);
        if (InitialAnimation.Length > 0) state.SetAnimation(0, InitialAnimation, loop: true);
    }

    protected internal override void OnEnable() => running.Add(this);

    protected internal override void OnDisable()
    {
        running.Remove(this);
        state?.Eases = false;
    }

    /// <summary>Lets time pass for all, after the frame's updates. Bones are only placed for whoever is drawn.</summary>
    internal static void StepAll()
    {
        stepping.AddRange(running);
        foreach (var animation in stepping)
        {
            try { if (animation.IsActiveAndEnabled) animation.State?.Update(Clock.DeltaTime * animation.TimeScale); }
            catch (Exception error) { EngineLog.Exception(error, animation); }
        }
        stepping.Clear();
    }
}
