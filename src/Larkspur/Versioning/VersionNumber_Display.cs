using Engine;

namespace Larkspur.Versioning;

/// <summary>Shows the framework's version on the label of its object.</summary>
public sealed class VersionNumber_Display : Component
{
    protected override void Start()
    {
        if (GetComponent<Label>() is { } label) label.Text = $"v{VersionNumber.Version_Major}.{VersionNumber.Version_Minor}\n{VersionNumber.SSH_ID}";
    }
}
