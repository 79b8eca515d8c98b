using System.Numerics;
using Engine;

namespace Larkspur.Tweening;

public delegate void TweenUpdate(float progress, Vector4 start, Vector4 end, EngineObject? target);
