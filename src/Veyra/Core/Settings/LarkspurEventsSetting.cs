namespace Veyra.Core;

/// <summary>Where the studio collects events of its own.</summary>
public sealed class LarkspurEventsSetting
{
    public bool EventsEnabled;
    public string EndpointUrl = "";
}
