namespace Larkspur.Utilities;

public sealed class BoolStateComplexToggleMapping : ComplexToggleMapping<bool>;
