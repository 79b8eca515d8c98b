using Engine;

namespace Larkspur.Utilities;

public static class ImageExtensions
{
    public static void SetAlpha(this Image _image, float _a) => _image.Color = _image.Color.WithAlpha(_a);
}
