namespace Veyra.Core;

public enum RewardType
{
    Currency = 0,
    Item = 1,
    CharacterStyle = 2,
}
