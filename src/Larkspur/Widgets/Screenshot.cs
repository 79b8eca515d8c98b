using Larkspur.Widgets;

namespace Larkspur;

/// <summary>The same as <see cref="Widgets.Screenshot"/>, for layouts that name it by this namespace.</summary>
public sealed class Screenshot : ScreenshotKeys;
