namespace Play;

/// <summary>The command line asks for something that can't be done; the message says what is wrong with which option.</summary>
sealed class OptionException(string message) : Exception(message);
