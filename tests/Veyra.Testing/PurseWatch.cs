using Larkspur.Events;
using Larkspur.GameFramework;
using Veyra.Core;
using Veyra.Events;
using Veyra.Server;
using Veyra.UI;
using static Veyra.Server.Currency;

namespace Veyra.Tests.WholeGame;

/// <summary>Watches the purses in every frame: they may fall only when something is bought.</summary>
sealed class PurseWatch
{
    /// <summary>In seconds. Stars visibly leave before a slow server has taken them.</summary>
    const double Patience = 10;

    readonly Purse[] purses = [new(CoinsCode), new(CoinTokensCode), new(StarsCode)];

    public PurseWatch()
    {
        EventManager.Listen<CurrencySpentEvent>((_, spent) =>
            Array.Find(purses, purse => purse.Code == spent.CurrencyCode)!.Unexplained -= spent.Amount);
        Watch().Forget();
    }

    /// <summary>Describes the first purse that fell without a reason.</summary>
    public string? Loss { get; private set; }

    /// <summary>Whether the purses on screen show everything the player owns.</summary>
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

        /// <summary>How much further it has fallen than was spent. Negative while it has yet to show a purchase.</summary>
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
