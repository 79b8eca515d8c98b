namespace Larkspur.Utilities;

/// <summary>What is switched on while its key is the chosen one.</summary>
public class ComplexToggleMapping<TKey> : GenericMapping<TKey, ToggleTarget[]>;
