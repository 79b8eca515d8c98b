using System.Numerics;
using Engine;

namespace Larkspur.Tweening;

public delegate Vector4 TweenGet(EngineObject? target);
