using System.Numerics;
using Engine;

namespace Larkspur.Tweening;

public delegate void TweenSet(Vector4 value, EngineObject? target);
