namespace Engine;

/// <summary>Where a slider or scrollbar leads as its value grows.</summary>
public enum SliderDirection { LeftToRight, RightToLeft, BottomToTop, TopToBottom }
