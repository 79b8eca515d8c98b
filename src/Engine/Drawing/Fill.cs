namespace Engine;

/// <summary>How a picture is uncovered as its amount grows from 0 to 1.</summary>
public enum Fill { FromLeft, FromRight, FromBottom, FromTop, Clockwise, CounterClockwise }
