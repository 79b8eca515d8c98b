namespace Veyra.Core;

/// <summary>What the server gets to know about how the game runs.</summary>
public sealed class BackendLoggingSettings
{
    public bool UseTelemetry = true;

    /// <summary>Lets the server keep a record of calls of its functions.</summary>
    public bool SendCloudscriptPlaystreamEvents;

    /// <summary>Characters of the arguments that an error quotes.</summary>
    public int MaxCloudscriptErrorParameterSize = 200;

    public bool LogErrors;
    public int ErrorStacktraceMaxLines = 6;
    public int ErrorStacktraceMaxLength = 500;
    public int ErrorMessageMaxLenth = 300;
    public bool DataUploadLogsEnabled = true;

    /// <summary>Tells what changed in what is saved.</summary>
    public bool DataUploadDiff = true;

    public int DataUploadMaxDiffStringLength = 50;

    /// <summary>Only for accounts of developers.</summary>
    public bool DataUploadDevOnly = true;

    public bool LogTaskComplete = true;
    public bool LogMatch3Complete = true;
}
