namespace Larkspur.Widgets;

public enum RarityColorTypes { Common, Rare, Epic }
