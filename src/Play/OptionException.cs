namespace Play;

/// <summary>An invalid command line; the message says what is wrong with which option.</summary>
sealed class OptionException(string message) : Exception(message);
