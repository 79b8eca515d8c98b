using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.RemoteAssets;
using Veyra.CharacterCreator;
using Veyra.Core;
using Veyra.EnvironmentCustomisation;
using Veyra.Events;
using Veyra.TaskSystem;
using Veyra.UI;

namespace Veyra.StoryScenes;

/// <summary>Holds the story's databases. When a scene is requested, prepares everything that it needs behind a transition.</summary>
[DependsOn(typeof(RemoteAssetService))]
public sealed class NarrativeAssetsService : IServiceAsync, IPreDownloadRemoteAssets
{
    public const string ActorsAddress = "NarrativeActorDatabase.asset",
        EnvironmentsAddress = "NarrativeBackgroundEnvironmentsDatabase.asset";
    public const string ItemsAddress = "NarrativeItemsDatabase.asset", EventsAddress = "NarrativeEventsDatabase.asset";

    public string EssentialsLoadingMessage => "Fetching Narrative Assets";
    public string FinalLoadingMessage => "Finalising Narrative Assets.";

    public NarrativeActorDatabaseOverride ActorDatabase { get; private set; } = null!;
    public NarrativeEnvironmentsDatabase EnvironmentsDatabase { get; private set; } = null!;
    public NarrativeItemsDatabase ItemsDatabase { get; private set; } = null!;
    public NarrativeEventsDatabase EventsDatabase { get; private set; } = null!;

    public async Task InitEssentials()
    {
        ActorDatabase = await Load<NarrativeActorDatabaseOverride>("actorDatabase", ActorsAddress);
        EnvironmentsDatabase = await Load<NarrativeEnvironmentsDatabase>("environmentsDatabase", EnvironmentsAddress);
        ItemsDatabase = await Load<NarrativeItemsDatabase>("itemsDatabase", ItemsAddress);
        EventsDatabase = await Load<NarrativeEventsDatabase>("eventsDatabase", EventsAddress);
    }

    public Task InitFinal()
    {
        EventManager.Listen<NarrativeEvents.RequestNarrative>(OnNarrativeRequested);
        return Task.CompletedTask;
    }

    public Task<IReadOnlyList<ContentLocation>> GetPreDownloadAssetAddresses() =>
        ContentCatalogue.FindLocationsAsync(["Narrative", Screenplay.AllLabel]);

    /// <summary>Null for the player, and for actors who have no figure.</summary>
    public string? NarrativeToCharacterSkinId(string narrativeCharacterId)
    {
        var actor = ActorDatabase.GetCharacterDataAsVeyraCharacter(narrativeCharacterId);
        if (actor is null) EngineLog.Error($"Unable to find actor data for character with ID: \"{narrativeCharacterId}\"");
        if (actor is { isSpriteCharacter: true }) return VeyraCharacterSkinHandler.SpriteCharacterPrefix + actor.spriteCharacterId;
        return actor is { creatorCharacterId.Length: > 0 } && !ActorDatabase.IsPlayerCharacter(narrativeCharacterId)
            ? actor.creatorCharacterId
            : null;
    }

    /// <summary>The place where the player left a scene, or else the first one that it will show.</summary>
    public static string GetNarrativeEnvironmentId(NarrativeGraph scene, string? nodeIdsToStartFrom)
    {
        var latestFirst = Enumerable.Reverse(NarrativeController.ReadProgress(nodeIdsToStartFrom)).SelectMany(batch => batch);
        var place = latestFirst.Select(scene.GetNodeWithNodeId).OfType<SetBackgroundEnvironmentNode>()
            .FirstOrDefault(node => node.environmentId != "");
        List<NarrativeNodeBase> ahead = scene.GetNextNode(null);
        for (int i = 0; i < ahead.Count && (place ??= ahead[i] as SetBackgroundEnvironmentNode) is null; i++)
            ahead.AddRange([.. ahead[i].GetNextNodes().Except(ahead)]);
        return place is { environmentId.Length: > 0 } ? place.environmentId
            : throw new InvalidOperationException("Unable to find starting environment id in narrative graph: " + scene.GraphName);
    }

    static async Task<T> Load<T>(string name, string address) where T : class => await VeyraAssets.LoadAssetAsync<T>(address)
        ?? throw new InvalidOperationException(
                $"NarrativeController: {name} has not been assigned at Address \"{address}\". Possibly invalid address?");

    void OnNarrativeRequested(object sender, NarrativeEvents.RequestNarrative request) => Service.Get<ILoadingTransitionService>()
        .ShowLoadingTransition(() => Prepare(request), LoadingTransitionId.EnterNarrativeTask, LoadingTransitionType.Default).Forget();

    async Task Prepare(NarrativeEvents.RequestNarrative request)
    {
        var scene = request.dialogueScene ?? throw new InvalidOperationException("A scene was requested without saying which.");
        string place = GetNarrativeEnvironmentId(scene, request.nodeIdsToStartFrom);
        var figures = scene.GetVisibleActorIds().Select(NarrativeToCharacterSkinId).OfType<string>().Distinct();
        var outfits = scene.Nodes.OfType<EventClothingSelectionNode>().SelectMany(question => question.AllClothingChoices);
        var styles = outfits.SelectMany(outfit => outfit.StylesForPlayer).Select(style => style.styleId).Except([@"N\A"]);

        var environments = Service.Get<IEnvironmentService>();
        environments.ClearAllEnvironments();
        await Task.WhenAll(
            request.narrativeDialogueSceneOwner is TaskNode task
                ? Service.Get<ITaskSystemService>().SaveNewActiveTask(task.TaskId, request.nodeIdsToStartFrom) : Task.CompletedTask,
            Service.Get<NarrativeCharactersService>().LoadAllCharacters([.. figures], [.. styles]),
            environments.ShowEnvironmentAsync(place, showCharacter: false, forceReload: true));

        if (!GameFSM.FSM.IsInState(FSM_Narrative.StateName)) await GameFSM.FSM.ChangeStateAsync(FSM_Narrative.StateName);
        EventManager.Fire(this, new NarrativeEvents.ShowNarrative
        {
            dialogueScene = scene,
            narrativeDialogueSceneOwner = request.narrativeDialogueSceneOwner,
            nodeIdsToStartFrom = request.nodeIdsToStartFrom,
            exitAnytimeSettings = request.exitAnytimeSettings,
        });
    }
}
