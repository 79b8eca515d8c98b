namespace Veyra.Match3;

partial class BoardController
{
    /// <summary>The chain of the current move.</summary>
    int currentComboCount;

    public int StartingTurnCount { get; private init; }

    /// <summary>Turns used. Turns that are granted lower it.</summary>
    public int TurnsMade { get; private set; }

    /// <summary>The longest chain since <see cref="ClearCombo"/>.</summary>
    public int CurrentCombo { get; private set; }

    /// <summary>The largest number there is on levels that never end.</summary>
    public int TurnsRemaining => Level.InfiniteTurns ? int.MaxValue : StartingTurnCount - TurnsMade;

    /// <summary>Decided only while the board rests. A level without goals is never won.</summary>
    public Match3GameState GameState
    {
        get
        {
            if (!BoardState.AtRest) return Match3GameState.InProgress;
            if (Goals.Length > 0 && AllGoalsComplete) return Match3GameState.GameWon;
            return TurnsRemaining < 1 ? Match3GameState.GameLost : Match3GameState.InProgress;
        }
    }

    public void AddTurns(int _amount) => TurnsMade -= _amount;

    public void SetRemainingTurns(int _amountRemaining) => TurnsMade = StartingTurnCount - _amountRemaining;

    public void ClearCombo() => currentComboCount = CurrentCombo = 0;

    public void AddComboCount(int _amount)
    {
        currentComboCount += _amount;
        CurrentCombo = Math.Max(CurrentCombo, currentComboCount);
    }
}
