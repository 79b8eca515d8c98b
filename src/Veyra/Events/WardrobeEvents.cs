namespace Veyra.Events;

/// <summary>A new player starts creating their character.</summary>
public struct CharacterCreationStartEvent;

/// <summary>An outfit has been saved.</summary>
public struct CustomisationSavedEvent
{
    /// <summary>The chosen ids, in the format of the screen that saved them.</summary>
    public string SelectedItems;

    /// <summary>How long the screen was open, in seconds.</summary>
    public float ScreenTime;
}

/// <summary>The wardrobe has been opened.</summary>
public struct EnteredCustomisationEvent;

/// <summary>The wardrobe has been closed.</summary>
public struct ExitCustomisationEvent
{
    /// <summary>How long it was open, in seconds.</summary>
    public float ScreenTime;
}

/// <summary>The player has bought a style.</summary>
public struct PurchasedCustomisationSkinEvent
{
    public string styleCardId;
    public string currencyCode;
    public int cost;
}

/// <summary>The player tries on a style.</summary>
public struct SelectedCustomisationSkinEvent
{
    public string styleCardId;

    /// <summary>How long the screen has been open, in seconds.</summary>
    public float screenTime;
}

/// <summary>The player's name has been saved.</summary>
public struct PlayerNameSavedEvent;

/// <summary>Changes the body type of the player's character at home.</summary>
public struct RequestRigChangeEvent
{
    public string rigTypeId;
}
