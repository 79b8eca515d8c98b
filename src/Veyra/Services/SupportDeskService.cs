using System.Text;
using Larkspur.GameFramework;
using Larkspur.UIPanels;
using Larkspur.Versioning;
using Veyra.Core;
using Veyra.Scripts;
using Veyra.Server;

namespace Veyra.Services;

/// <summary>Writes a file with what is needed to help a player, including the end of the log, and tells the player where it is.</summary>
public sealed class SupportDeskService : Component, IServiceStandard, IRegisterEmbeddedScriptInterface
{
    public enum IssueType { vx_purchases = 0, vx_bug = 1, vx_question = 2, vx_lost_account = 3, vx_general_support = 4 }

    public const int FieldMaxLength = 60000;

    const string SentTicketKeyName = "_supportDeskTicketSent";

    /// <summary>Only the game's own lines of a stack trace are worth the space.</summary>
    static readonly string[] ignoredPrefixes = ["at System.", "at Engine.", "at Backend.", "at Newtonsoft.", "---"];

    /// <summary>Lines come from any thread.</summary>
    readonly Lock logLock = new();

    readonly StringBuilder recentLogs = new(), recentErrorLogs = new();

    public IEnumerable<IEmbeddedScriptInterface> EmbeddedScriptInterfaces => [new SupportDeskEmbeddedScriptInterface(this)];

    /// <summary>Whether there is an unread answer. The game never receives one by itself, as it doesn't send requests by itself.</summary>
    [NotAuthored] public bool HasUnreadUpdates { get; set; }

    public static bool SupportDeskTicketSent
    {
        get => Preferences.GetInt(SentTicketKeyName) == 1;
        set => Preferences.SetInt(SentTicketKeyName, value ? 1 : 0);
    }

    public bool SupportDeskOpen => Desk.Object.ActiveSelf;

    static PNL_SupportRequest Desk => Service.Get<UIPanelService>().GetPanel<PNL_SupportRequest>();

    public void InitEssentials() => EngineLog.Written += OnLogMessageReceived;

    public void InitFinal() { }

    public void OpenSupportDesk(IssueType issueType)
    {
        string path = Path.Combine(AppFolders.Data, $"support-request-{Clock.LocalNow:yyyy-MM-dd-HHmmss}.txt");
        try { SafeFile.Write(path, Request(issueType)); }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            EngineLog.Exception(error, this);
            Service.Get<UIPanelService>().GetPopup(UIPopupIds.PopupError).ShowPopup(_clearQueue: true);
            return;
        }
        Desk.Show(path);
        (SupportDeskTicketSent, HasUnreadUpdates) = (true, false);
    }

    public void CloseSupportDesk() => Desk.UI_ClosePopup_Cancel();

    public string GetRecentLogs() => "## LOGS ##\n\n" + EndOf(recentLogs);

    public string GetErrorLogs() => "## ERROR LOGS ##\n\n" + EndOf(recentErrorLogs);

    protected override void OnDestroy() => EngineLog.Written -= OnLogMessageReceived;

    string Request(IssueType issue) => $"""
        Issue: {issue}
        Player: {ServerService.User.UserData.UserMasterId}
        Version: {CurrentBundleVersion.Version}
        Device: {Device.Platform} {Device.System}

        {GetErrorLogs()}
        {GetRecentLogs()}
        """;

    string EndOf(StringBuilder log)
    {
        string text;
        lock (logLock) text = log.ToString();
        text = LogSecrets.Hide(text);
        return text[Math.Max(0, text.Length - FieldMaxLength)..];
    }

    void OnLogMessageReceived(LogLine line)
    {
        var ownFrames = line.Stack.Split('\n', StringSplitOptions.TrimEntries)
            .Where(frame => !Array.Exists(ignoredPrefixes, frame.StartsWith));
        string entry = $"{line.Kind}: {line.Message}\n{string.Join('\n', ownFrames)}\n\n";
        lock (logLock)
        {
            Append(recentLogs, entry);
            if (line.Kind is LogKind.Error or LogKind.Exception) Append(recentErrorLogs, entry);
        }
    }

    /// <summary>Trims rarely, but a lot at a time.</summary>
    static void Append(StringBuilder log, string entry)
    {
        if (log.Append(entry).Length > 3 * FieldMaxLength) log.Remove(0, log.Length - 2 * FieldMaxLength);
    }
}

public sealed class SupportDeskEmbeddedScriptInterface(SupportDeskService service) : IEmbeddedScriptInterface
{
    public string InterfaceName => "supportDesk";

    public bool HasUnreadUpdates => service.HasUnreadUpdates;
}

/// <summary>Shows where a request for help was saved.</summary>
public sealed class PNL_SupportRequest : UIPanel
{
    [Authored] Label pathLabel = null!;

    /// <summary>Shows it at once, above the popup that asked.</summary>
    public void Show(string path)
    {
        pathLabel.Text = path;
        UIPanelService.Show(PanelId);
    }

    public void UI_ShowFile() => Desktop.ShowFile(pathLabel.Text);
}
