namespace Engine;

public enum AnimatorParameterKind
{
    Bool,
    Int,
    Float,

    /// <summary>Set until a transition has used it.</summary>
    Trigger,
}
