namespace Engine;

/// <summary>Marks a static function without parameters that runs once when the program loads, and again when tests restart it.</summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class ProgramLoadAttribute(ProgramLoadStage stage = ProgramLoadStage.BeforeFirstScene) : Attribute
{
    public ProgramLoadStage Stage { get; } = stage;
}
