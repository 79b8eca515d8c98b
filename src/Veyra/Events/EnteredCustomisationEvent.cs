namespace Veyra.Events;

/// <summary>The wardrobe has been opened.</summary>
public struct EnteredCustomisationEvent;
