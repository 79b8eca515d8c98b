using Larkspur.GameFramework;

namespace Veyra.Framework;

/// <summary>A stand-in: an empty state for each mode that is still to come, so that the others can lead there.</summary>
static class StandInModes
{
    [FSMContructor(100)]
    static void Construct(StateMachineConstructor _fsm)
    {
        foreach (string mode in new[] { "Style", "StylesFTUE", "CreateCharactor" })
        {
            try { _fsm.AddState(new State(mode)); }
            catch (InvalidOperationException) { }       // it has come
        }
    }
}
