namespace Engine;

public enum ProgramLoadStage
{
    /// <summary>Before there is any scene object.</summary>
    BeforeFirstScene,

    /// <summary>In the first frame that has a scene object, before any component starts.</summary>
    AfterFirstScene,
}
