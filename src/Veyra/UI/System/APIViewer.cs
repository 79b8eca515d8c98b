using Backend.Client;
using Larkspur.GameFramework;
using Larkspur.Versioning;
using Veyra.Core;
using Veyra.Server;
using static Veyra.Server.BackendUserDataAdapter;

namespace Veyra.UI;

/// <summary>
/// Lists the server calls in progress, and the latest completed ones, with their times. It only exists in debug builds, if the
/// settings allow debug tools.
/// </summary>
public sealed class APIViewer : UIPanel_Validated
{
    public sealed record APIErrorInfo(ApiNotification APIInfo, ApiError errorInfo);

    const int MostFinished = 50;
    const string AutoOpenKey = "APIViewerAutoOpen";

    [Authored] SceneObject textItemTemplate = null!, mainParent = null!, mainWarningParent = null!, activeButton = null!;
    [Authored] Transform textParent = null!, activeHeader = null!, recentHeader = null!;
    [Authored] Label activeCount = null!, title = null!;

    /// <summary>By request, or by file name.</summary>
    readonly Dictionary<object, APIViewerRow> activeEvents = [];

    /// <summary>Newest first.</summary>
    readonly List<APIViewerRow> completedEvents = [];

    public static bool AutoOpen
    {
        get => Preferences.GetInt(AutoOpenKey) == 1;
        set => Preferences.SetInt(AutoOpenKey, value ? 1 : 0);
    }

    /// <param name="args">The client library's notification of a request or of its error, or that of the file adapter.</param>
    public void APIEventCallback(object? args)
    {
        switch (args)
        {
            case ApiNotification { Phase: ApiPhase.Before } call: Begin(KeyOf(call), LabelOf(call)); break;
            case ApiNotification call: End(KeyOf(call), null); break;
            case APIErrorInfo failed: End(KeyOf(failed.APIInfo), failed.errorInfo.Report); break;
            case FileEventInfo { isEnd: false } file: Begin(file.filename, $"{(file.isUpload ? "UL" : "DL")} File {file.filename}"); break;
            case FileEventInfo file: End(file.filename, file.exception?.ToString()); break;
            default: throw new ArgumentException($"Invalid type {args}");
        }
    }

    public void APIEventErrorCallback(ApiRequest request, ApiError error) =>
        APIEventCallback(new APIErrorInfo(new(error.Endpoint, ApiPhase.After, request), error));

    public void UI_ToggleVisible()
    {
        mainParent.SetActive(AutoOpen = !mainParent.ActiveSelf);
        mainWarningParent.SetActive(false);
    }

    public void UI_Clear() => KeepFinished(0);

    protected override void OnInit_Validated()
    {
        if (!CurrentBundleVersion.IsDebugBuild || !TapCode.AreToolsAllowed) return;
        ApiNotifications.Notified += APIEventCallback;
        ApiNotifications.Failed += APIEventErrorCallback;
        onFileEvent += APIEventCallback;
        UIPanelService.Show(PanelId).Locked = true;     // modes hide all panels as they change
    }

    protected override void OnDestroy()
    {
        ApiNotifications.Notified -= APIEventCallback;
        ApiNotifications.Failed -= APIEventErrorCallback;
        onFileEvent -= APIEventCallback;
        base.OnDestroy();
    }

    protected override void OnTurnOn()
    {
        mainParent.SetActive(AutoOpen);
        var groups = Service.TryGet<IRemoteConfigService>()?.SplitTestGroups ?? [];
        title.Text = $"API Debug (AB: {(groups.Count > 0 ? string.Join(", ", groups) : "<none>")})";
    }

    protected override void Update()
    {
        foreach (var row in activeEvents.Values)
        {
            row.ShowTime();
            if (row.IsSlow && !mainParent.ActiveSelf) mainWarningParent.SetActive(true);
        }
    }

    static object KeyOf(ApiNotification call) => call.Request ?? (object)call.Endpoint;

    internal static string LabelOf(ApiNotification call) => (call.Request, call.Endpoint) switch
    {
        (FunctionRequest function, _) => $"Function {function.FunctionName}",
        ({ Keys: var keys }, "SetPlayerData") => $"UL user data {OneOrCount(keys)}",
        ({ Keys: var keys }, "GetPlayerData") => $"DL user data {(keys.Count == 0 ? "ALL" : OneOrCount(keys))}",
        ({ Keys: var keys }, "SetObjects") => $"UL {(keys.Count == 1 ? "object" : "objects")} {OneOrCount(keys)}",
        (not null, "GetObjects") => "DL objects ALL",
        _ => call.Endpoint,
    };

    static string OneOrCount(IReadOnlyList<string> keys) => keys is [var only] ? only : $"x{keys.Count}";

    void Begin(object key, string label)
    {
        End(key, null);
        var row = activeEvents[key] = textItemTemplate.Instantiate(textParent.Object).GetComponent<APIViewerRow>()!;
        row.Begin(label);
        PutBelow(activeHeader, row);
    }

    void End(object key, string? error)
    {
        if (!activeEvents.Remove(key, out var row)) return;
        row.End(error);
        completedEvents.Insert(0, row);
        KeepFinished(MostFinished);
        PutBelow(recentHeader, row);
    }

    void PutBelow(Transform header, APIViewerRow row)
    {
        row.Transform.SetAsLastSibling();
        row.Transform.SiblingIndex = header.SiblingIndex + 1;
        activeCount.Text = $"{activeEvents.Count}";
        activeButton.SetActive(activeEvents.Count > 0);
    }

    void KeepFinished(int most)
    {
        foreach (var old in completedEvents.Skip(most)) Destroy(old.Object);
        if (completedEvents.Count > most) completedEvents.RemoveRange(most, completedEvents.Count - most);
    }
}

/// <summary>One call in the <see cref="APIViewer"/>.</summary>
public sealed class APIViewerRow : Component
{
    const double SlowSeconds = 5;

    static readonly Color failure = Color.Parse("#FF6A62");

    [Authored] Label leftText = null!, rightText = null!;
    [Authored] SceneObject warningIcon = null!;

    string label = "";
    string? error;
    double start, seconds;

    public bool IsSlow => seconds > SlowSeconds;

    public void UI_ClickInfo()
    {
        // Errors in the log are sent to the server, but this isn't a real one.
        var server = Service.Get<ServerService>();
        bool wasDisabled = server.BackendTelemetryEventLoggingDisabled;
        server.BackendTelemetryEventLoggingDisabled = true;
        EngineLog.Error($"Showing info for {label}\nTime: {rightText.Text}\nError: \n{error ?? "None"}");
        server.BackendTelemetryEventLoggingDisabled = wasDisabled;
    }

    internal void Begin(string words)
    {
        (leftText.Text, label, start) = (words, words, Clock.UnscaledTime);
        ShowTime();
    }

    internal void End(string? failedWith)
    {
        ShowTime();
        if ((error = failedWith) != null) (leftText.Text, leftText.Color) = ($"[ERROR] {label}", failure);
    }

    internal void ShowTime()
    {
        seconds = Clock.UnscaledTime - start;
        rightText.Text = seconds < 60 ? $"{seconds:0.0}s" : $"{(int)(seconds / 60)}m {seconds % 60:0.0}s";
        warningIcon.SetActive(IsSlow);
    }
}
