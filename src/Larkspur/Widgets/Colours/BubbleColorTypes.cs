namespace Larkspur.Widgets;

public enum BubbleColorTypes { Blue, Purple, Red, Orange, Yellow, Green }
