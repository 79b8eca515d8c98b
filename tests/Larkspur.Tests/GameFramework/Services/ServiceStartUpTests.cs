using System.Collections;
using Engine;
using Larkspur.GameFramework;

namespace Larkspur.Tests.GameFramework.Services;

public sealed class ServiceStartUpTests : LarkspurTest
{
    static readonly List<string> steps = [];

    public ServiceStartUpTests() => steps.Clear();

    /// <summary>Records each of its steps.</summary>
    abstract class Standard : IServiceStandard
    {
        public virtual void InitEssentials() => steps.Add(GetType().Name);
        public virtual void InitFinal() => steps.Add($"{GetType().Name} final");
    }

    interface IGround : IService;

    class A : Standard, IGround;

    [DependsOn(typeof(IGround))]
    class B : Standard
    {
        protected A? byClass;
        public IGround? ByContract;
        public override void InitEssentials()
        {
            Assert.NotNull(ByContract);
            Assert.Null(byClass);               // only the exact types declared are injected
            base.InitEssentials();
        }
    }

    [DependsOn(typeof(B)), Inject(typeof(Slow)), InjectOptional(typeof(Absent), typeof(A))]
    class C : Standard
    {
        static B? b;
        public Slow? Slow;
        public Absent? Absent;
        public A? A;
        public override void InitEssentials() { Assert.NotNull(b); Assert.Null(Slow); Assert.NotNull(A); base.InitEssentials(); }
        public override void InitFinal() { Assert.NotNull(Slow); Assert.Null(Absent); base.InitFinal(); }
    }

    class Absent : Standard;

    class Slow : IServiceAsync
    {
        public readonly TaskCompletionSource Work = new();
        public static int Finals;
        public string EssentialsLoadingMessage { get; set; } = "Loading Match-3";
        public string FinalLoadingMessage => " ";
        public Task InitEssentials() { steps.Add("Slow begins"); return Work.Task; }
        public Task InitFinal() => Wait.NextFrame().AsTask();
    }

    [DependsOn(typeof(Slow))]
    class AfterSlow : Standard;

    class Other : Slow, ILoadingScreenService
    {
        public string LoadingScreenMessage => "Downloading";
        public float PercentComplete => 0.5f;
    }

    class Stepped : IServiceRoutine
    {
        public string EssentialsLoadingMessage => "";
        public string FinalLoadingMessage => "";
        public IEnumerator InitEssentials() { yield return null; yield return null; steps.Add("Stepped"); }
        public IEnumerator InitFinal() { yield return null; throw new FormatException("Stumbled"); }
    }

    [DependsOn(typeof(Pong))] class Ping : Standard;
    [DependsOn(typeof(Ping), typeof(A))] class Pong : Standard;
    [DependsOn(typeof(Absent))] class Lonely : Standard;
    [Inject(typeof(Absent))] class Wanting : Standard { Absent? absent; public bool IsFilled => absent != null; }
    [DependsOn(typeof(A))] class Rigid : Standard { readonly A? a; public bool IsFilled => a != null; }
    class Failing : Standard { public override void InitEssentials() => throw new FormatException("No luck"); }
    class Bare : IService;

    static (ServiceProvider Provider, Task Work) Start(params Type[] types)
    {
        var provider = new ServiceProvider(types, includeTestServices: false, injectStaticDependencies: false);
        return (provider, provider.InitServicesAsync());
    }

    static Exception ErrorOf(params Type[] types)
    {
        var (_, work) = Start(types);
        Step(10);
        Assert.True(work.IsFaulted);
        return work.Exception!.InnerException!;
    }

    [Fact]
    public void Services_start_after_their_dependencies_and_finish_together()
    {
        var (_, work) = Start(typeof(AfterSlow), typeof(C), typeof(B), typeof(A), typeof(Slow), typeof(Bare));
        Step(4);
        Assert.Equal(["A", "Slow begins", "B", "C"], steps);
        Assert.False(ServiceProvider.ServiceFullyInitialised<Slow>());
        Assert.Equal(4 / 6f, ServiceProvider.PercentServicesLoaded);
        Assert.Equal("Loading Match-3\n", ServiceProvider.LoadingServicesMessage);
        Service.Get<Slow>().Work.SetResult();
        Step(6);
        Assert.True(work.IsCompletedSuccessfully);
        Assert.Equal(["AfterSlow", "AfterSlow final", "C final", "B final", "A final"], steps.Skip(4));
        Assert.Equal((1, ""), (ServiceProvider.PercentServicesLoaded, ServiceProvider.LoadingServicesMessage));
    }

    [Fact]
    public void A_service_is_found_by_class_base_class_or_interface_until_the_game_restarts()
    {
        Assert.Equal("No service provider has yet been created", Assert.Throws<InvalidOperationException>(() => Service.Get<A>()).Message);
        Assert.Null(Service.TryGet<A>());
        Start(typeof(A), typeof(B));
        Step(3);
        Assert.Same(Service.Get<A>(), Service.Get<IGround>());
        Assert.Same(Service.Get<B>(), Service.Get<Standard>());         // shared by both: the later one
        Assert.Equal(2, Service.GetAll<Standard>().Length);
        Assert.Equal($"No initialised service found of type {typeof(C).FullName}",
            Assert.Throws<InvalidOperationException>(() => Service.Get<C>()).Message);
        GameLoop.Restart();
        Assert.Null(Service.TryGet<A>());
    }

    [Fact]
    public void Code_waiting_for_a_service_is_notified_once_when_it_is_initialised()
    {
        var (_, work) = Start(typeof(Slow), typeof(A));
        var heard = new List<Slow>();
        ServiceProvider.OnInitialised<Slow>(heard.Add);
        Assert.True(Service.OnInitialisedAsync<A>().IsCompletedSuccessfully);
        Step();
        Assert.Empty(heard);
        Service.Get<Slow>().Work.SetResult();
        Step(4);
        Assert.Same(Service.Get<Slow>(), Assert.Single(heard));
        Assert.True(work.IsCompleted);
        Assert.True(Service.OnInitialisedAsync<IGround>().IsCompletedSuccessfully);
    }

    [Fact]
    public void A_circular_dependency_between_services_is_named_in_the_error()
    {
        string message = "ServiceProvider@ Circular dependency detected. Unable to initialise services: Ping, Pong\n"
            + "Ping is waiting on Pong\nPong is waiting on Ping";
        Assert.Equal(message, ErrorOf(typeof(A), typeof(Ping), typeof(Pong)).Message);
        Assert.Contains(Log, line => line.Kind == LogKind.Error && line.Message == message);
    }

    [Fact]
    public void A_service_error_ends_the_start_up_with_a_clear_message()
    {
        Assert.EndsWith("initialise services: Lonely\nLonely is waiting on Absent", ErrorOf(typeof(Lonely)).Message);
        Assert.Equal($"No initialised service found of type {typeof(Absent).FullName}", ErrorOf(typeof(Wanting)).Message);
        Assert.Equal($"Injectable field a on {typeof(Rigid).FullName} cannot be readonly", ErrorOf(typeof(A), typeof(Rigid)).Message);
        Assert.Equal("No luck", ErrorOf(typeof(Failing)).Message);
        Assert.Contains(Log, line => line.Message.StartsWith(
            "ServiceProvider@ Error on InitEssentials of service Failing: System.FormatException: No luck"));
        Assert.Equal("DebugStatsService is a scene-component-based service but has no template object or remote address "
            + "assigned in the game settings",
            ErrorOf(typeof(DebugStatsService)).Message);
    }

    [Fact]
    public void A_service_that_fails_asynchronously_also_ends_the_start_up()
    {
        var (_, work) = Start(typeof(Slow));
        Service.Get<Slow>().Work.SetException(new FormatException("Offline"));
        Step(2);
        Assert.Contains("Offline", work.Exception!.ToString());
        (_, work) = Start(typeof(Stepped));
        Step(6);
        Assert.Equal(["Slow begins", "Stepped"], steps);
        Assert.Contains("Stumbled", work.Exception!.ToString());
    }

    [Fact]
    public void A_loading_message_that_starts_with_an_exclamation_mark_replaces_the_others()
    {
        Start(typeof(Slow), typeof(Other));
        Assert.Equal("Loading Match-3\nLoading Match-3\n", ServiceProvider.LoadingServicesMessage);
        Assert.Equal(0.5f, ServiceProvider.PercentLoaded);
        Service.Get<Other>().EssentialsLoadingMessage = "!Logging in...";
        Assert.Equal("Logging in...", ServiceProvider.LoadingServicesMessage);
    }

    [Fact]
    public void A_component_service_runs_on_a_copy_of_its_template()
    {
        var template = new SceneObject("Stats(Clone)");
        template.AddComponent<DebugStatsService>();
        var settings = SettingsAsset.Create<GameSettings>();
        settings.ServiceTemplates = [null, template];
        var work = new ServiceProvider(settings, [typeof(DebugStatsService)], includeTestServices: false,
            injectStaticDependencies: true).InitServicesAsync();
        Step(4);
        Assert.True(work.IsCompletedSuccessfully, work.Exception?.Message);
        var service = Service.Get<DebugStatsService>();
        Assert.Equal(("Stats", "Larkspur.ServiceProvider"), (service.Name, service.Transform.Parent!.Object.Name));
    }

    [Fact]
    public void The_start_up_trace_is_written_to_a_file_and_a_failure_to_write_is_only_logged()
    {
        var settings = SettingsAsset.Create<GameSettings>();
        settings.OutputChromeTraceJsonDump = true;
        settings.ExcludeAssemblies = [new() { Name = "Tests|^Larkspur$", UseRegex = true }];
        void Run()
        {
            new ServiceProvider(settings, injectStaticDependencies: false).InitServicesAsync().Forget();
            Step(3);
        }
        Run();
        string path = AppFolders.Data + "/chrome-trace.json";
        Assert.Contains("\"traceEvents\":[]", File.ReadAllText(path));
        File.Delete(path);
        Directory.CreateDirectory(path);                // can't be written: reported, but no reason to stop
        Run();
        Directory.Delete(path);
        Assert.Contains(Log,
            line => line.Kind == LogKind.Error && line.Message.StartsWith("ServiceProvider@ The start-up trace could not be written"));
        Assert.DoesNotContain(Log, line => line.Kind == LogKind.Exception);
    }
}
