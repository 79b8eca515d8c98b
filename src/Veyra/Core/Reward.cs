namespace Veyra.Core;

/// <summary>Something the game gives to the player, or shows that it will.</summary>
public class Reward
{
    public RewardType Type;

    /// <summary>The code of a currency, or the id of an item or a style.</summary>
    public string Id = "";

    public int Amount;

    /// <summary>Shown as something special, such as the paid rewards of a season.</summary>
    public bool Premium;

    /// <summary>The reward's id in the back end's catalogue, for what that knows by another name.</summary>
    public string BackendID = "";

    public Reward CloneThis() => (Reward)MemberwiseClone();
}

public enum RewardType
{
    Currency = 0,
    Item = 1,
    CharacterStyle = 2,
}
