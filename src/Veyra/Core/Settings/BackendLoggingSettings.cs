namespace Veyra.Core;

/// <summary>What the game reports to the server about how it runs.</summary>
public sealed class BackendLoggingSettings
{
    public bool UseTelemetry = true;

    /// <summary>Whether the server records calls of its functions.</summary>
    public bool SendCloudscriptPlaystreamEvents;

    /// <summary>How many characters of the arguments an error quotes.</summary>
    public int MaxCloudscriptErrorParameterSize = 200;

    public bool LogErrors;
    public int ErrorStacktraceMaxLines = 6;
    public int ErrorStacktraceMaxLength = 500;
    public int ErrorMessageMaxLenth = 300;
    public bool DataUploadLogsEnabled = true;

    /// <summary>Whether the log says what changed in the saved data.</summary>
    public bool DataUploadDiff = true;

    public int DataUploadMaxDiffStringLength = 50;

    /// <summary>Only for developer accounts.</summary>
    public bool DataUploadDevOnly = true;

    public bool LogTaskComplete = true;
    public bool LogMatch3Complete = true;
}
