using Engine;

namespace Larkspur.LocalisationOverrides;

/// <summary>Where localisation reports faults.</summary>
public static class Debug
{
    public static void LogError(string _message, object? _context = null) => EngineLog.Error(_message, _context);
}
