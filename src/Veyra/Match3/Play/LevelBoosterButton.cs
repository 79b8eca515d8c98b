using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Utilities;
using Veyra.Core;
using Veyra.Events;

namespace Veyra.Match3;

/// <summary>Arms one of the tools that are used during a level, and puts it away again.</summary>
public sealed class LevelBoosterButton : BaseBehaviour
{
    [Authored] BoosterType booster;

    /// <summary>The tool itself: it leaves its slot to do its work.</summary>
    [Authored] SceneObject prop = null!;
    [Authored] SceneObject light = null!;

    static Match3BoosterService Boosters => Service.Get<Match3BoosterService>();

    /// <summary>Gives the booster the object by which it is seen at work.</summary>
    public void Bind()
    {
        switch (Boosters.GetBoosterArchetype(booster))
        {
            case Heel_BoosterArchetype stapler: stapler.SetHeel(prop); break;
            case SpiralBomb_BoosterArchetype bomb: bomb.SetSprialBomb(prop); break;
            case Wildcard_BoosterArchetype paint: paint.SetWildcard(prop); break;
        }
        EventManager.Listen<M3_Play_BoosterToggledEvent>(ShowArmed, this);
    }

    public void UI_Toggle()
    {
        if (!Boosters.BoosterIsActive) Boosters.SetEnabledBooster(Boosters.EnabledBooster == booster ? null : booster);
    }

    void ShowArmed(object _sender, M3_Play_BoosterToggledEvent _event)
    {
        bool isArmed = _event.CurrentlyEnabledBooster == booster;
        light.SetActive(isArmed);
        prop.GetComponent<Animator>()?.SetBool("armed", isArmed);
    }
}
