using Veyra.Core;

namespace Veyra.Server;

/// <summary>A stand-in until there is a server: holds no remote value, so that whoever asks goes by what an absent one means.</summary>
public sealed class RemoteConfigService : IRemoteConfigService
{
    public Dictionary<string, RemoteConfigValue> ConfigValues { get; } = [];

    public bool RemoteConfigValueEquals<T>(string _key, T _requiredValue, bool _defaultState) => !ConfigValues.TryGetValue(_key, out var value) ? _defaultState : _requiredValue switch
    {
        string text => value.ToString() == text,
        bool truth => value.BooleanValue == truth,
        _ => throw new NotSupportedException($"Type is not supported {typeof(T).Name}"),
    };
}
