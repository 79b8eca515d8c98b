using Larkspur.Events;
using Larkspur.GameFramework;
using Veyra.Core;
using Veyra.Events;
using Veyra.Server;
using Veyra.UI;
using static Veyra.Server.Currency;

namespace Veyra.Tests.WholeGame;

/// <summary>Looks at the purses in each frame, as somebody does who counts their money: they fall only when something is bought.</summary>
sealed class PurseWatch
{
    /// <summary>Seconds. Stars are seen to leave before a slow server has taken them.</summary>
    const double Patience = 10;

    readonly Purse[] purses = [new(CoinsCode), new(CoinTokensCode), new(StarsCode)];

    public PurseWatch()
    {
        EventManager.Listen<CurrencySpentEvent>((_, spent) =>
            Array.Find(purses, purse => purse.Code == spent.CurrencyCode)!.Unexplained -= spent.Amount);
        Watch().Forget();
    }

    /// <summary>Tells of the first purse that fell without reason.</summary>
    public string? Loss { get; private set; }

    /// <summary>Whether the purses on screen hold all that the player has.</summary>
    public bool ShowAll => Array.TrueForAll(purses, purse => !purse.IsSeen || purse.Shown == purse.Owned);

    async Task Watch()
    {
        while (Loss is null)
        {
            await Wait.EndOfFrame();
            foreach (var purse in purses)
            {
                if (purse.IsSeen) purse.Look();
                if (purse.Unexplained > 0 && Clock.UnscaledTime > purse.LastFall.Time + Patience) Loss = purse.LastFall.Story;
            }
        }
    }

    sealed class Purse(string code)
    {
        int last;

        public string Code => code;

        /// <summary>By how much it has fallen further than was spent. Less than 0 when it has still to show a purchase.</summary>
        public int Unexplained { get; set; }

        public (double Time, string Story) LastFall { get; private set; }

        public bool IsSeen => !Service.Get<ILoadingTransitionService>().IsCovering
            && PNL_Currency.Instance.GetCurrencyContainer(code).ActiveInHierarchy;

        public int Shown => int.Parse(PNL_Currency.GetCurrencyLabel(code).Text);

        public int Owned => ServerService.User.Currency.GetCurrencyAmount(code);

        public void Look()
        {
            int shown = Shown;
            if (shown < last)
            {
                Unexplained += last - shown;
                LastFall = (Clock.UnscaledTime, $"{code} fell from {last} to {shown} of {Owned} in {GameFSM.FSM.CurrentStatePath}");
            }
            else if (shown == Owned) Unexplained = Math.Max(0, Unexplained);
            last = shown;
        }
    }
}
