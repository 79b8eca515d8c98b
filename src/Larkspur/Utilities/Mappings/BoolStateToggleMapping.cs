namespace Larkspur.Utilities;

public sealed class BoolStateToggleMapping : ToggleMapping<bool>;
