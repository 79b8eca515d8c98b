namespace Larkspur.Widgets;

/// <inheritdoc cref="ScreenshotKeys"/>
public sealed class Screenshot : ScreenshotKeys;
