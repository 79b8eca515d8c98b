namespace Veyra.Core;

/// <summary>Something that the player gets, or is promised.</summary>
public class Reward
{
    public RewardType Type;

    /// <summary>The code of a currency, or the id of an item or a style.</summary>
    public string Id = "";

    public int Amount;

    /// <summary>Shown as something special, such as the paid rewards of a season.</summary>
    public bool Premium;

    /// <summary>The reward's id in the back end's catalogue, if it has another name there.</summary>
    public string BackendID = "";

    public Reward CloneThis() => (Reward)MemberwiseClone();
}

public enum RewardType
{
    Currency = 0,
    Item = 1,
    CharacterStyle = 2,
}
