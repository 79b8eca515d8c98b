using Engine;

namespace Larkspur.Utilities;

/// <summary>One thing that can be switched: an object, a component, or whether a control can be used.</summary>
public struct ToggleTarget
{
    public enum ToggleMethod { ObjectActive = 0, ComponentEnabled = 1, Interactable = 2 }

    [Authored] EngineObject? target;
    [Authored] ToggleMethod toggleType;

    /// <summary>Whatever can't be switched is not taken.</summary>
    [NotAuthored] public EngineObject? Target
    {
        readonly get => target;
        set => target = IsTypeUsable(value) ? value : null;
    }

    [NotAuthored] public ToggleMethod ToggleType { readonly get => toggleType; set => toggleType = value; }

    public readonly bool Valid => target != null;

    [NotAuthored] public readonly bool Enabled
    {
        get => target.OrNull() switch
        {
            SceneObject thing => thing.ActiveSelf,
            Selectable control when toggleType == ToggleMethod.Interactable => control.Interactable,
            Component component => component.Enabled,
            _ => false,
        };
        set
        {
            switch (target.OrNull())
            {
                case SceneObject thing: thing.SetActive(value); break;
                case Selectable control when toggleType == ToggleMethod.Interactable: control.Interactable = value; break;
                case Component component: component.Enabled = value; break;
            }
        }
    }

    public static bool IsTypeUsable(EngineObject? _object) => _object.OrNull() is SceneObject or Component;

    public override readonly int GetHashCode() => Valid ? target!.GetHashCode() : 0;
    public override readonly bool Equals(object? _other) => _other is ToggleTarget other && ReferenceEquals(target, other.target) && toggleType == other.toggleType;
    public override readonly string ToString() => Valid ? target!.ToString() : "[Null]";
}
