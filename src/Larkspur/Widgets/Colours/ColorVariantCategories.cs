namespace Larkspur.Widgets;

public enum ColorVariantCategories { GemColorTypes, RarityColorTypes }
