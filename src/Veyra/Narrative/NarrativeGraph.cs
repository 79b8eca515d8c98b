using Engine;

namespace Veyra.StoryScenes;

/// <summary>One story scene, loaded by its address. Whoever loads it releases it.</summary>
public class NarrativeGraph : SettingsAsset;
