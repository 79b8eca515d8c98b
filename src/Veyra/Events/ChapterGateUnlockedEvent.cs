namespace Veyra.Events;

/// <summary>The star gate in front of the next chapter has been unlocked.</summary>
public struct ChapterGateUnlockedEvent;
