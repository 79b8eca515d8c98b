using Larkspur.GameFramework;

namespace Veyra.Core;

/// <summary>Values that are tuned from afar, by key. What an absent key means is up to whoever asks.</summary>
public interface IRemoteConfigService : IService
{
    Dictionary<string, RemoteConfigValue> ConfigValues { get; }

    /// <summary>Whether a key has this value; <paramref name="_defaultState"/> when there is no such key.</summary>
    /// <typeparam name="T">A text or a truth value.</typeparam>
    bool RemoteConfigValueEquals<T>(string _key, T _requiredValue, bool _defaultState);
}
