namespace Engine;

/// <summary>A sound that was started, until its time is over.</summary>
/// <param name="Voice">Null where there is no device, or it wasn't ready.</param>
readonly record struct PlayedCue(SoundCue Cue, double Until, MixerVoice? Voice);
