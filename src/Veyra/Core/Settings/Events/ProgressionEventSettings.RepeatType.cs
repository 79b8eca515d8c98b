namespace Veyra.Core;

public sealed partial class ProgressionEventSettings
{
    public enum RepeatType { NoRepeat = 0, Weekly = 1 }
}
