using Larkspur.Events;
using Newtonsoft.Json.Linq;
using Veyra.Core;
using Veyra.Events;
using Veyra.TaskSystem;

namespace Veyra.StoryScenes;

/// <summary>One step of a court case. The jury's confidence, from 0 to 100, is stored with the branch of the story.</summary>
public sealed class CourtCaseFlowNode : NarrativeNodeBase
{
    public enum FlowType { BeginCourtCase = 0, SetJuryConfidence = 1, UpdateJury = 2, ShowVerdict = 3, ShowCourtCaseResults = 4 }

    public enum CourtCaseResultType { Won = 0, Lose = 1, AcedIt = 2 }

    public enum VerdictResultType { Innocent = 0, Guilty = 1 }

    public sealed class CurrencyRewardInfo
    {
        public string currencyCode = "CN";
        public int currencyAmount = 1;
    }

    public const string GuiltyConditionPort = "inputIsGuiltyResultNode", GuiltyPort = "outputConnectionWhenGuiltyVerdict";
    public const string AcedConditionPort = "inputAceResultNode", AcedPort = "outputConnectionWhenAcedCourtCase";
    public const string WonConditionPort = "inputWinResultNode", WonPort = "outputConnectionWhenBarelyWonCourtCase";

    public FlowType FlowTypeForThisNode;
    public NarrativeLocHandler dialogueLocHandler = NarrativeLocHandler.Written();
    public float setJuryFavourabilityPoints, juryFavourabilityChange;
    public bool useGavelOnlyAnimation;
    public CurrencyRewardInfo[] rewardsForLostCase = [], rewardsForWonCase = [], rewardsForAcedCase = [];

    public override bool RequiresScreenHandler => false;

    /// <summary>The jury's confidence after this step has changed it.</summary>
    public float NewJuryConfidenceRange => Math.Clamp(PlayerStory.Branch.JuryConfidence + juryFavourabilityChange, 0, 100);

    public CourtCaseResultType CourtCaseResult =>
        GetCondition(AcedConditionPort) == true ? CourtCaseResultType.AcedIt
        : GetCondition(WonConditionPort) == true ? CourtCaseResultType.Won
        : CourtCaseResultType.Lose;

    public VerdictResultType VerdictResult =>
        GetCondition(GuiltyConditionPort) == true ? VerdictResultType.Guilty : VerdictResultType.Innocent;

    public override Dictionary<string, NarrativeLocHandler> GetNarrativeLocHandlers() => new() { [""] = dialogueLocHandler };

    public override void ResolveNode()
    {
        switch (FlowTypeForThisNode)
        {
            case FlowType.BeginCourtCase: EventManager.Fire(this, new CourtCaseStartedEvent()); break;
            case FlowType.SetJuryConfidence: PlayerStory.Branch.JuryConfidence = setJuryFavourabilityPoints; break;
            case FlowType.UpdateJury: PlayerStory.Branch.JuryConfidence = NewJuryConfidenceRange; break;
        }
    }

    public override async Task ResolveNodeAsync()
    {
        if (FlowTypeForThisNode != FlowType.ShowCourtCaseResults) return;
        var fees = CourtCaseResult switch
        {
            CourtCaseResultType.AcedIt => rewardsForAcedCase,
            CourtCaseResultType.Won => rewardsForWonCase,
            _ => rewardsForLostCase,
        };
        foreach (var fee in fees.Where(fee => fee.currencyAmount >= 1))
        {
            var reward = new Reward { Type = RewardType.Currency, Id = fee.currencyCode, Amount = fee.currencyAmount };
            int before = Balance();
            await AsyncCall.TrySaveProgress(() => PlayerStory.User.RunInventoryCoreDataUpdateServerScript("Entity-ClaimCourtCaseReward",
                new()
                {
                    ["reward"] = JObject.FromObject(reward), ["caseID"] = Graph?.Name,
                    ["catalogVersion"] = PlayerStory.Server.CatalogVersion,
                }));

            // Less than the fee, or nothing, when the case was tried before.
            int paid = Balance() - before;
            if (paid > 0) EventManager.Fire(this, new CourtCaseRewardClaimedEvent { CurrencyCode = fee.currencyCode, Amount = paid });

            int Balance() => PlayerStory.User.Currency.GetCurrencyAmount(fee.currencyCode);
        }
    }

    public override List<NarrativeNodeBase> GetNextNodes() => NodesOn(FlowTypeForThisNode switch
    {
        FlowType.ShowVerdict when VerdictResult == VerdictResultType.Guilty => GuiltyPort,
        FlowType.ShowCourtCaseResults when CourtCaseResult == CourtCaseResultType.AcedIt => AcedPort,
        FlowType.ShowCourtCaseResults when CourtCaseResult == CourtCaseResultType.Won => WonPort,
        _ => NextPort,
    });
}
