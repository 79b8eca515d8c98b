namespace Larkspur.GameFramework;

/// <summary>Leaves a component service out of the game when the settings hold no template for it.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class OptionalAttribute : Attribute;
