using Larkspur.Widgets;

namespace Larkspur;

/// <inheritdoc cref="ScreenshotKeys"/>
public sealed class Screenshot : ScreenshotKeys;
