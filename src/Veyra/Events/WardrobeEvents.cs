namespace Veyra.Events;

/// <summary>A new player begins to create the character.</summary>
public struct CharacterCreationStartEvent;

/// <summary>An outfit has been saved.</summary>
public struct CustomisationSavedEvent
{
    /// <summary>Ids of what was chosen, in the form of the screen that saved it.</summary>
    public string SelectedItems;

    /// <summary>Seconds that the screen was open.</summary>
    public float ScreenTime;
}

/// <summary>The wardrobe has been opened.</summary>
public struct EnteredCustomisationEvent;

/// <summary>The wardrobe has been closed.</summary>
public struct ExitCustomisationEvent
{
    /// <summary>Seconds that it was open.</summary>
    public float ScreenTime;
}

/// <summary>The player has bought a style.</summary>
public struct PurchasedCustomisationSkinEvent
{
    public string styleCardId;
    public string currencyCode;
    public int cost;
}

/// <summary>The player tries a style on.</summary>
public struct SelectedCustomisationSkinEvent
{
    public string styleCardId;

    /// <summary>Seconds that the styles have been open.</summary>
    public float screenTime;
}

/// <summary>The player's name has been saved.</summary>
public struct PlayerNameSavedEvent;

/// <summary>Gives the player's character at home another body type.</summary>
public struct RequestRigChangeEvent
{
    public string rigTypeId;
}
