using Larkspur.GameFramework;
using Larkspur.Localisation;
using Veyra.Core;
using Veyra.Match3;
using Veyra.Server;
using Veyra.TaskSystem;
using Veyra.UI;
using static Veyra.Server.Narrative;
using static Veyra.UI.UI_TaskButton.TaskHierarchyType;

namespace Veyra.Tests.WholeGame;

/// <summary>
/// An ordinary player, from the title to the finale and into the competition. They furnish, dress and claim on their way, sleep after
/// each chapter, and close the game at odd moments.
/// </summary>
public abstract class SeasonPlayer : WholeGameTest
{
    /// <summary>Levels up to this one are played move by move.</summary>
    const int LastPlayedLevel = 3;

    /// <summary>After how many seconds of game time without progress the player counts as stuck.</summary>
    const double Patience = 900;

    /// <summary>How many seconds to look for an errand's next step before giving it up.</summary>
    const double ErrandPatience = 6;

    /// <summary>Nobody clicks before seeing what has appeared.</summary>
    const double SecondsToLook = 0.5;

    /// <summary>By then, all money that flies into the purses at home has arrived.</summary>
    const double SecondsToCount = 4;

    /// <summary>Operations that take a player further; the first one available is pressed.</summary>
    static readonly string[] onwards =
    [
        "UI_StartButtonClicked", "UI_ConfirmEnterStoryClicked", "UI_OnConfirmButtonClicked", "UI_CloseStylesPanel", "UI_ConfirmApartment",
        "UI_ClaimReward", "UI_DailyRewardClicked", "UI_ClaimGoalButtonClicked", "UI_ClaimNotification", "UI_Claim",
        "UI_ClaimButtonClicked", "UI_NextButtonClicked", "UI_PlayEndlessMode", "UI_StartLevel", "UI_PlayClicked", "UI_Skip",
        "UI_NextLevel", "UI_GoOn",
    ];

    static readonly string[] backwards = ["Close", "UI_ClosePopup_Confirm", "UI_ClosePopup_Cancel", "UI_Exit", "UI_Back"];

    readonly Queue<(string Operation, Func<Control, bool>? Fits)> errand = new();
    readonly HashSet<string> done = [];
    readonly Random whim = new(1);
    (string State, DateTime Time) arrival;
    double errandSince;
    PurseWatch purses = null!;

    protected static TaskSystemService Tasks => Service.Get<TaskSystemService>();

    protected static int Chapter => User.Narrative.DefaultNarBranch.StoryChapter;

    protected static int NextLevel => User.CoreData.Match3Level;

    protected static bool HasHadANight => User.Narrative.GetChapterForNarrativeMode(NarrativeMode.OdileNarrative) > 0;

    /// <summary>Whether to play one of Odile's nights before the season goes on.</summary>
    protected virtual bool WantsANight => Chapter >= 3 && !HasHadANight;

    protected static bool CanGoOn => !Tasks.HasReachedEndOfNarrative
        && (CanPlayNextTask || Tasks.ChapterStatus != StatusOfChapter.InProgress);

    static bool CanPlayNextTask => Tasks.CanAffordNextTask(includeGate: true) || Tasks.HasActiveTask || IsPaid(Tasks.NextTask);

    protected static int TasksDone => User.Narrative.NarrativeDialogueModeToCompletedTasks.Values.Sum(branch => branch.TotalCompletedTasks);

    protected virtual bool ClosesTheGame => true;

    /// <summary>Whether to leave after a level instead of playing the next.</summary>
    protected virtual bool WantsHome => CanGoOn;

    /// <summary>The server calls made so far, among everything else that the player does only once.</summary>
    protected IReadOnlySet<string> Done => done;

    /// <summary>How long the server takes for each call.</summary>
    protected float SecondsPerCall { get; set; }

    /// <summary>
    /// Starts the game as a new player, and plays until <paramref name="isFarEnough"/>. Fails on any error or standstill, and if a purse
    /// falls without a purchase.
    /// </summary>
    protected void PlayUntil(Func<bool> isFarEnough)
    {
        Chance.Seed(1);
        Begin(StartGame);
        var (progress, since) = ((0, 0, 0), Now);
        while (!isFarEnough())
        {
            if (ClosesTheGame) CloseAtOddMoments();
            Act();
            Step(3, LongestFrame);
            RefuseErrorsAndBrokenTexts();
            if (purses.Loss is { } loss) Fail(loss);
            if (IsAtHome && NextLevel % 2 == 0 && done.Add($"count the money at level {NextLevel}")) CountMoney();
            SnapWhatIsNew();
            var reached = (NextLevel + User.CoreData.EndlessMatch3Level, TasksDone, Chapter);
            if (progress != reached) (progress, since) = (reached, Now);
            if (done.Add($"night after chapter {Chapter}")) since = Now += TimeSpan.FromHours(25);
            if (done.Add($"language of level {NextLevel}")) ChangeLanguage();
            if (Now > since.AddSeconds(Patience))
                Fail($"Stuck at level {NextLevel} in chapter {Chapter}, with {User.Currency.Stars} stars.");
        }
    }

    /// <summary>Texts composed by code show only in the language that is set at the time.</summary>
    static void ChangeLanguage()
    {
        var languages = Enum.GetValues<LocLanguages>();
        LocManager.SetLanguage(languages[(NextLevel - 1) % languages.Length]).Forget();
    }

    /// <summary>With SNAPS set, saves a screenshot of every new combination of panels.</summary>
    void SnapWhatIsNew()
    {
        if (Now < arrival.Time.AddSeconds(SecondsToLook)) return;
        string panels = string.Join('+', Sight.OpenPanels().Select(panel => panel.Name.Replace("PNL_", "")));
        if (done.Add(panels)) Snap($"season-{done.Count:000}-{panels}");
    }

    void CloseAtOddMoments()
    {
        string state = GameFSM.FSM.CurrentStatePath;
        string? moment = (state, NextLevel) switch
        {
            ("StylesFTUE", _) => "while making the character",
            ("Match3.PlayLevel", 4) when IsTaught => "in a lesson",
            (_, 8) when Match3.IsEOR => "during the bonus",
            ("Narrative", > 14) when whim.Next(30) == 0 => "in a scene",
            ("TasksMenu.RewardsScreen", > 20) => "before a chapter's rewards",
            ("HubWorld.EnvironmentCustomisation", > 28) when errand.Count == 1 => "while trying furniture",
            ("Match3.PreGame", 40) when IsCovered => "behind a transition",
            _ => null,
        };
        if (moment is null || !done.Add(moment)) return;
        Note($"close the game {moment}");
        done.UnionWith(Network.Calls);
        ForgetErrand();
        Begin(RestartGame);
    }

    void Begin(Action start)
    {
        start();
        purses = new();
        if (SecondsPerCall > 0) Network.Delay = () => Wait.UnscaledSeconds(SecondsPerCall).AsTask();
    }

    void CountMoney()
    {
        for (double end = Clock.UnscaledTime + SecondsToCount; IsAtHome && Clock.UnscaledTime < end;) Step(1, LongestFrame);
        if (IsAtHome && !purses.ShowAll) Fail("Home doesn't show all money.");
    }

    /// <summary>Does what the screen asks for next, once there has been time to look at it.</summary>
    protected void Act()
    {
        if (IsCovered || Panels.PanelsAnimating || arrival.State != GameFSM.FSM.CurrentStatePath)
            arrival = (GameFSM.FSM.CurrentStatePath, Now);
        if (Now < arrival.Time.AddSeconds(SecondsToLook)) return;
        if (IsTaught && FollowTheHand()) errand.Clear();
        else if (errand.Count > 0) RunErrand();
        else if (IsAtHome) ChooseErrand();
        else if (IsOnBoard && ModalPanel.Top is null && !Match3.IsEOR) PlayLevel();
        else if (ChooseControl(Sight.Controls()) is { } control) Click(control);
        else if (GameFSM.FSM.IsInState("Narrative")) ClickAt(Middle);
    }

    void PlayLevel()
    {
        if (FindMove(AIMoveSearchType.BestForGoal) is not { } move) return;
        if (NextLevel <= LastPlayedLevel || IsTaught || Match3.BoardController!.TurnsMade == 0) Make(move);
        else ReachGoals();
    }

    Control? ChooseControl(List<Control> controls)
    {
        Control? First(string[] operations) =>
            operations.Select(one => controls.Find(control => control.Does(one))).FirstOrDefault(c => c != null);
        // Doubling requires watching a notice, which this player would close and reopen for ever.
        controls.RemoveAll(control => control is { Panel: "DailyRewards", Handler.Name: "Double" });
        if (WantsHome && !IsTaught && First(["UI_ExitLevel"]) is { } home) return home;
        if (First(onwards) is { } onward) return onward;
        if (controls.Find(control => control.Panel == "ApartmentSelection" && control.Does("UI_Choose")) is { } cheapest) return cheapest;
        if (ChooseInTaskList(controls) is { } task) return task;
        bool isInScene = GameFSM.FSM.IsInState("Narrative") && ModalPanel.Top is null;
        if (!isInScene && First(backwards) is { } back) return back;
        if (GameFSM.FSM.IsInState("Match3")) controls.RemoveAll(control => control.Panel != "TaskCompletedRewards");
        // Any answer will do, but purses aren't answers.
        var answers =
            controls.FindAll(control => control.Panel is not ("Currency" or "ReputationCard") && !control.Does("UI_SkipNarrative"));
        return answers.Count > 0 ? answers[whim.Next(answers.Count)] : null;
    }

    Control? ChooseInTaskList(List<Control> controls)
    {
        if (!GameFSM.FSM.IsInState("TasksMenu")) return null;
        if (WantsANight == User.Narrative.OnDefaultBranch && controls.Find(control => control.Does("UI_SwitchBranch")) is { } lamp)
            return lamp;
        if (!CanPlayNextTask) return null;
        return controls.Find(control => control.Does("UI_UnlockStarGate")) ?? controls.Find(IsOpenTask);
    }

    static bool IsOpenTask(Control control) => control.Owner<UI_TaskButton>() is { TaskHierarchyStatus: Normal or Bonus } card
        && (card.IsAffordable || IsPaid(card.Task) || card.Task?.TaskId == User.Narrative.CurrentNarBranch.ActiveTask);

    /// <summary>The game may have been closed after a task was paid for, but before its scene.</summary>
    static bool IsPaid(TaskNode? task) => task != null && User.StartedNarrativeTasks.HasStartedTask(task.TaskId);

    /// <summary>Decides at home what to do next.</summary>
    protected virtual void ChooseErrand()
    {
        done.UnionWith(Network.Calls);
        if (!Sight.Controls().Exists(control => control.Does("UI_SettingsButtonClicked"))) Fail("Home has lost its settings.");
        bool hasPlaceToFurnish = Tasks.GetNextCustomisationTask()?.CurrencyCost <= User.ReputationRank;
        if (hasPlaceToFurnish && done.Add($"furnish {Tasks.GetNextCustomisationTask()!.uniqueTaskId} at level {NextLevel}")) Furnish();
        else if (Chapter >= 2 && done.Add($"dress in chapter {Chapter}")) Dress();
        else if (Chapter >= 2 && done.Add($"goals near level {NextLevel / 6}")) Plan("UI_GoalsButtonClicked");
        else if (Chapter >= 2 && done.Add($"mail in chapter {Chapter}")) Plan("UI_MailboxButtonClicked", "UI_SendGift");
        else if (CanGoOn) Plan("UI_OnClick");
        else Plan(NextLevel > Service.Get<Match3LevelService>().TotalLevels ? "UI_CompetitionButtonClicked" : "UI_PlayButtonClicked");
    }

    protected void Furnish()
    {
        Plan("UI_DecorationsButtonPressed", "UI_OpenTasksList");
        errand.Enqueue(("UI_TaskButtonClicked", IsOpenTask));
        Plan("UI_ShowDecoration", "UI_ConfirmItem");
    }

    void Dress()
    {
        Plan("UI_StylesNavButtonPressed");
        errand.Enqueue(("UI_StylesCategoryButtonPressed", collection => collection.Handler.Name == "Clothes"));
        errand.Enqueue(
            ("UI_OnStyleItemPressed", item => item.Owner<StylesItemBtn>() is { IsLocked: false } style && style.StyleData.Purchasable()));
        Plan("UI_PurchaseClicked");
    }

    protected void Plan(params string[] operations)
    {
        errandSince = Clock.UnscaledTime;
        foreach (string operation in operations) errand.Enqueue((operation, null));
    }

    /// <summary>For when the game was closed during an errand.</summary>
    protected void ForgetErrand() => errand.Clear();

    void RunErrand()
    {
        var (operation, fits) = errand.Peek();
        if (Sight.Controls().Find(control => control.Does(operation) && fits?.Invoke(control) != false) is { } found)
        {
            Click(found);
            errand.Dequeue();
            errandSince = Clock.UnscaledTime;
            Step(3, LongestFrame);
        }
        else if (Clock.UnscaledTime > errandSince + ErrandPatience)
        {
            Note($"give up looking for {operation}");
            errand.Clear();
        }
    }
}
