namespace Engine;

/// <summary>
/// Plays an <see cref="AnimatorController"/> on its object and those below. Switched off it stands still; deactivating its
/// object puts states, parameters and animated fields back, so that a pooled object starts afresh. A clip changes only the
/// fields that it keys, and lets go of them at its end.
/// </summary>
public sealed partial class Animator : Component
{
    AnimatorController? controller;
    AnimationUpdateMode updateMode;

    /// <summary>What it plays. Another one starts from its beginning.</summary>
    public AnimatorController? Controller
    {
        get => controller;
        set
        {
            if (ReferenceEquals(controller, value)) return;
            Unbind();
            controller = value;
            ResetState();
        }
    }

    /// <summary>Multiplies the speed of every state; 0 freezes the present picture.</summary>
    public float Speed { get; set; } = 1;

    public AnimationUpdateMode UpdateMode { get => updateMode; set => updateMode = value; }

    /// <summary>Whether the log hears of parameters and states that the controller doesn't have.</summary>
    public bool LogsWarnings { get; set; } = true;

    /// <summary>A number for a name that is the same in every run.</summary>
    public static int Hash(string name) => TextHash.Of(name);

    protected internal override void Awake() => AnimatorSystem.Add(this);

    protected internal override void OnEnable()
    {
        enabledInFrame = Clock.Frame;
        Bind();
    }

    protected internal override void OnDisable()
    {
        if (Object.ActiveInHierarchy) return;
        RestoreFields();
        ResetState();
    }
}
