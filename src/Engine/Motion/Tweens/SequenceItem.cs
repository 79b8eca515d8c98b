namespace Engine;

/// <summary>Something that a sequence does at a time: a tween that begins, or a callback.</summary>
readonly record struct SequenceItem(float Start, TweenTrack? Track, Action? Callback);
