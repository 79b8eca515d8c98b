using System.Diagnostics;
using Engine;

namespace Larkspur.GameFramework;

// Making the service objects, one after another.
public sealed partial class ServiceProvider
{
    async Task<Dictionary<InitServiceData, IService>> CreateServices(InitServiceData[] records)
    {
        var container = new SceneObject("Larkspur.ServiceProvider");
        Scenes.KeepAcrossScenes(container);
        foreach (var record in records) record.LoadAsset();         // all at once, so that downloads overlap
        var created = new Dictionary<InitServiceData, IService>();
        foreach (var record in records)
        {
            VerboseLog($"ServiceProvider@ Instantiating service for type {record}...");
            var stopwatch = Stopwatch.StartNew();
            var service = await CreateService(record, container);
            created.Add(record, service);
            services.Add(service);
            VerboseLog($"ServiceProvider@ Finished instantiating service for type {record}, took {stopwatch.ElapsedMilliseconds}ms");
        }
        return created;
    }

    static async Task<IService> CreateService(InitServiceData record, SceneObject container)
    {
        if (record.ServiceTemplate != null) return FromTemplate(record, record.ServiceTemplate, container);
        if (record.AssetLoadHandle is null) return (IService)Activator.CreateInstance(record.ServiceType, nonPublic: true)!;
        SceneObject template;
        try { template = await record.AssetLoadHandle; }
        catch (Exception error)
        {
            throw new InvalidOperationException($"The template of {record.ServiceType.FullName} could not be loaded from \"{record.ServiceAddress}\": {error.Message}", error);
        }
        return FromTemplate(record, template, container);
    }

    static IService FromTemplate(InitServiceData record, SceneObject template, SceneObject container)
    {
        var instance = template.Instantiate(container);
        instance.Name = instance.Name.Replace("(Clone)", "");
        return instance.GetComponent(record.ServiceType) as IService
            ?? throw new InvalidOperationException($"{record} service component was not found on service template: {template}");
    }
}
