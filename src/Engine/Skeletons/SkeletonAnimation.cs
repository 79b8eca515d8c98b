namespace Engine;

/// <summary>Holds a skeleton and runs its animations. A <see cref="SkeletonRenderer"/> on the same object draws it.</summary>
public sealed class SkeletonAnimation : Component
{
    /// <summary>Characters who appear together start up to this many seconds apart, so that they don't blink in unison.</summary>
    const float LongestHeadStart = 60;

    static readonly List<SkeletonAnimation> running = [], stepping = [];

    public SkeletonData? SkeletonData;

    /// <summary>Names of the skins that it wears from the start.</summary>
    public string[] InitialSkins = [];

    /// <summary>The animation that it loops from the start.</summary>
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

    /// <summary>Creates the skeleton and its state if the data has changed, or if <paramref name="overwrite"/> is true.</summary>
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

    /// <summary>Advances all skeletons after the frame's updates. Bones are placed only for those that are drawn.</summary>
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
