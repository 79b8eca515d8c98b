using Engine;

namespace Larkspur.Utilities;

/// <summary>The objects that are shown while their key is the chosen one.</summary>
public class ToggleMapping<TKey> : GenericMapping<TKey, SceneObject[]>;
