using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.UIPanels;
using Veyra.Core;
using Veyra.Events;
using Veyra.Server;
using Veyra.StoryScenes;
using Veyra.TaskSystem;

namespace Veyra.UI;

/// <summary>Handles an answer, on whichever screen it was given: pays for it, saves it and reports it.</summary>
static class StoryAnswers
{
    /// <summary>The preference that stores how many lines after the last paid answer look paid for.</summary>
    public const string PremiumCountKey = "PremiumDialogueBoxesCount";

    public static bool IsPaying { get; private set; }

    public static TaskNode? CurrentTask => Controller.CurrentDialogueSceneOwner as TaskNode;

    static NarrativeController Controller => NarrativeController.Instance;

    /// <summary>Pays, and saves the scene up to the lines after the answer, so that the player never has to pay for it again.</summary>
    /// <param name="take">Passes the answer to the node, as the next lines depend on it.</param>
    /// <param name="giveBack">Takes the answer back from the node.</param>
    /// <returns>False if the server refused.</returns>
    public static Task<bool> Buy(string currencyCode, int cost, Action take, Action giveBack) => WhilePaying(async () =>
    {
        var user = PlayerStory.User;
        using var hold = await user.HoldSaves("Narrative premium choice");
        string before = PlayerStory.Branch.ActiveNodesSequence;
        take();
        // Progress belongs to the current task: a scene without one must not write to it.
        if (CurrentTask != null) PlayerStory.Branch.ActiveNodesSequence = Controller.CompletedNodesCurrentNodesAndNextNodesSequenceListJSON;
        try
        {
            await user.Pay("Entity-PurchasePremiumChoice", () => new()
            {
                ["cost"] = cost, ["isApartmentPurchase"] = false, ["currencyCode"] = currencyCode,
                ["catalogVersion"] = PlayerStory.Server.CatalogVersion,
            }, [SaveKeys.Narrative, SaveKeys.GenericData], Undo);
            return true;
        }
        catch (Exception) { return false; }         // the player has been told

        void Undo()
        {
            PlayerStory.Branch.ActiveNodesSequence = before;
            giveBack();
        }
    });

    /// <summary>Keeps the scene from being skipped meanwhile.</summary>
    public static async Task<bool> WhilePaying(Func<Task<bool>> payment)
    {
        IsPaying = true;
        try { return await payment(); }
        finally { IsPaying = false; }
    }

    public static void Report(object sender, string question, MultipleChoiceBase.SelectedChoice choice, int cost) =>
        EventManager.Fire(sender, new MultiChoiceSelectedEvent
        {
            TaskId = CurrentTask?.AnalyticsIdentifier ?? Controller.CurrentDialogueScene?.Name ?? "",
            ChoiceNodeId = $"Node {Controller.NumberOfNodeSequencesCompleted:00}: {question}",
            ChoiceType = choice.ToString(),
            NarrativeBranchID = CurrentTask?.TaskNarrativeBranchMode?.ToString() ?? "",
            PurchaseCost = cost,
        });

    /// <summary>
    /// Shows only the purses that pay for the answers on screen. They stay that way through a visit to the store.
    /// </summary>
    public static void ShowPurses(IReadOnlyCollection<string> currencyCodes)
    {
        Service.Get<UIPanelService>().Show(UIPanelIds.Currency);
        PNL_Currency.ToggleVisibleCurrencies(default(PNL_Currency.CurrencySettings) with
        {
            Coins = currencyCodes.Contains(Currency.CoinsCode), CoinTokens = currencyCodes.Contains(Currency.CoinTokensCode),
        });
    }

    public static void OpenStore()
    {
        if (!Service.Get<IFTUEService>().FTUEActive) Service.Get<UIPanelService>().Show(UIPanelIds.Store);
    }

    [ProgramLoad]
    static void Forget() => IsPaying = false;
}

/// <summary>
/// Funnel steps of a new player's first scene, for a screen that appears several times in it. Each is reported once.
/// </summary>
sealed class FirstSceneSteps(params PrimaryFTUESectionId[] steps)
{
    int told;

    public void TellNext()
    {
        if (told == steps.Length) return;
        bool wasTold = false;
        TaskSystemService.WriteNarrativeFTUEEvent(StoryAnswers.CurrentTask, 0, 0, steps[told], ref wasTold);
        if (wasTold) told++;
    }
}
