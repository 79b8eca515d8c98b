namespace Larkspur.GameFramework;

/// <summary>How much a part of the framework tells the log.</summary>
public enum LogLevel { None, ErrorOnly, Standard, Verbose }
