using System.Numerics;
using Engine;

namespace Larkspur.Utilities;

/// <summary>Chained changes of single coordinates: <c>place.PositionExtra().SetX(1).SetZ(0)</c>.</summary>
public static class SceneObjectExtensions
{
    public enum vectorType { position = 0, localPosition = 1, anchoredPosition = 2 }

    public static V3Class PositionExtra(this Transform _transform) => new(_transform, vectorType.position);
    public static V3Class LocalPositionExtra(this Transform _transform) => new(_transform, vectorType.localPosition);
    public static V2Class AnchoredPositionExtra(this RectTransform _rect) => new(_rect, vectorType.anchoredPosition);

    public readonly struct V3Class(Transform engineObject, vectorType type)
    {
        Vector3 GetVector => type switch
        {
            vectorType.position => engineObject.Position,
            vectorType.localPosition => engineObject.LocalPosition,
            _ => throw new ArgumentOutOfRangeException(nameof(type)),
        };

        void SetVector(Vector3 vector)
        {
            if (type == vectorType.position) engineObject.Position = vector;
            else if (type == vectorType.localPosition) engineObject.LocalPosition = vector;
        }

        public V3Class SetX(float _x) { SetVector(GetVector with { X = _x }); return this; }
        public V3Class SetY(float _y) { SetVector(GetVector with { Y = _y }); return this; }
        public V3Class SetZ(float _z) { SetVector(GetVector with { Z = _z }); return this; }
        public V3Class AddX(float _x) => SetX(GetVector.X + _x);
    }

    public readonly struct V2Class(RectTransform engineObject, vectorType type)
    {
        Vector2 GetVector => type == vectorType.anchoredPosition ? engineObject.AnchoredPosition : throw new ArgumentOutOfRangeException(nameof(type));

        public V2Class SetX(float _x)
        {
            engineObject.AnchoredPosition = GetVector with { X = _x };
            return this;
        }
    }
}
