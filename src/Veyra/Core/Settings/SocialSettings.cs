namespace Veyra.Core;

/// <summary>Which ways to meet others are open.</summary>
public sealed class SocialSettings
{
    public bool FacebookLoginEnabled, AppleLoginEnabled, MailboxEnabled;
}
