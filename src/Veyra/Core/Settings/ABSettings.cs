namespace Veyra.Core;

/// <summary>Holds nothing; servers send it all the same.</summary>
public sealed class ABSettings;
