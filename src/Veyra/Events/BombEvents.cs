using Veyra.Match3;

namespace Veyra.Events;

/// <summary>Two bombs swapped into each other are combining.</summary>
public struct BombCombinedEvent
{
    /// <summary>The bomb that sets the combination off.</summary>
    public BombType BombA;

    /// <summary>The bomb it was swapped with.</summary>
    public BombType BombB;
}

/// <summary>Two large bombs have combined.</summary>
public struct BombComboExplodeEvent;

/// <summary>A bomb is about to go off.</summary>
public struct BombPrependEvent : IBoosterEvent
{
    public bool EventInvokedByHint { get; set; }
}

/// <summary>Two rainbow bombs have combined.</summary>
public struct DoubleRainbowBombFiredEvent : IBoosterEvent
{
    public bool EventInvokedByHint { get; set; }
}

/// <summary>A homing bomb takes off.</summary>
public struct HomingBombFiredEvent : IBoosterEvent
{
    public bool EventInvokedByHint { get; set; }
}

/// <summary>A homing bomb has hit its target.</summary>
public struct HomingBombLandedEvent : IBoosterEvent
{
    public bool EventInvokedByHint { get; set; }
}

/// <summary>The combined explosion of two large bombs has gone off.</summary>
public struct HugeBombFiredEvent : IBoosterEvent
{
    public bool EventInvokedByHint { get; set; }
}

/// <summary>A large bomb has gone off.</summary>
public struct LargeBombFiredEvent : IBoosterEvent
{
    public bool EventInvokedByHint { get; set; }
}

/// <summary>Two rockets have combined.</summary>
public struct QuadRocketFiredEvent : IBoosterEvent
{
    public bool EventInvokedByHint { get; set; }
}

/// <summary>A single rainbow bomb starts its colour damage.</summary>
public struct RainbowBombChargingEvent;

/// <summary>The explosion of a rainbow bomb is shown.</summary>
public struct RainbowBombExplodedEvent : IBoosterEvent
{
    public bool EventInvokedByHint { get; set; }
}

/// <summary>A rainbow bomb goes off, alone or combined.</summary>
public struct RainbowBombFiredEvent : IBoosterEvent
{
    public bool EventInvokedByHint { get; set; }
}

/// <summary>A rainbow bomb has reached one of its targets.</summary>
public struct RainbowBombTargetEvent : IBoosterEvent
{
    public bool EventInvokedByHint { get; set; }
}

/// <summary>A rainbow combination is about to put a bomb in place of a tile.</summary>
public struct RainbowCreateBombEvent;

/// <summary>A rocket goes off.</summary>
public struct RocketFiredEvent : IBoosterEvent
{
    public bool EventInvokedByHint { get; set; }
}

/// <summary>A large bomb is combined with a rocket.</summary>
public struct TripleRocketFiredEvent : IBoosterEvent
{
    public bool EventInvokedByHint { get; set; }
}

/// <summary>An assist tile has filled by one level.</summary>
public struct AssistTileIncrementEvent;

/// <summary>An assist tile has picked its target.</summary>
public struct AssistTileTargetEvent;

/// <summary>An assist tile starts to charge.</summary>
public struct AssistTileTriggerEvent;
