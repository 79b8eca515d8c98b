namespace Veyra.Events;

/// <summary>Gives the player's character at home another body type.</summary>
public struct RequestRigChangeEvent
{
    public string rigTypeId;
}
