namespace Larkspur.Utilities;

/// <summary>The common base of authored pairs of a key and a value.</summary>
public abstract class GenericMappingBase;
