using Engine;
using Larkspur.GameFramework;

namespace Larkspur.Tests.GameFramework.Services;

public sealed class ServiceTypeSearcherTests : LarkspurTest
{
    class Found : IService;
    class Derived : Found;
    [TestService] class Tried : Derived;
    abstract class Unfinished : IService;
    [InitPrecedes(typeof(Derived), typeof(IService))] class First : IService;
    [Optional] class Loose : Component, IService;
    class Fixed : Component, IService;

    static ServiceTypeSearcher Searcher(Action<GameSettings>? set = null)
    {
        var settings = SettingsAsset.Create<GameSettings>();
        set?.Invoke(settings);
        return new(settings);
    }

    [Theory]
    [InlineData(false, "Derived First Loose Fixed")]
    [InlineData(true, "Tried First Loose Fixed")]
    public void Only_the_most_derived_class_of_a_service_is_started(bool includeTestServices, string expected)
    {
        var found = Searcher().FindServiceTypes(includeTestServices).Where(t => t.DeclaringType == typeof(ServiceTypeSearcherTests));
        Assert.Equal(expected, string.Join(" ", found.Select(t => t.Name)));
    }

    [Fact]
    public void A_service_can_declare_which_services_must_start_after_it()
    {
        var records = Searcher().CreateInitServiceData(false, [typeof(Derived), typeof(First)]);
        Assert.Equal([typeof(First)], records[0].Dependencies);
        Assert.Empty(records[1].Dependencies);
    }

    [Fact]
    public void Component_services_can_start_in_the_order_of_their_templates()
    {
        var template = new SceneObject("Fixed");
        template.AddComponent<Fixed>();
        var searcher = Searcher(s =>
        {
            s.MatchTemplateOrderForInitialisation = true;
            s.ServiceTemplates = [null, template];
            s.ServiceAssets = [new() { ServiceType = new(typeof(Loose).FullName), ServiceTemplateAsset = new("services/loose") }];
        });
        var records = searcher.CreateInitServiceData(false, [typeof(Found), typeof(Fixed), typeof(Loose)]);
        Assert.Equal("Loose Fixed Found", string.Join<InitServiceData>(" ", records));
        Assert.Equal("services/loose", records[0].ServiceAddress!.Address);
        Assert.Single(Searcher().CreateInitServiceData(false, [typeof(Found), typeof(Loose)]));     // an optional one without a template
    }

    [Theory]
    [InlineData(false, "game.tests", true)]
    [InlineData(false, "Game.Tests.Extra", false)]
    [InlineData(true, "Game.Tests.Extra", true)]
    public void Assemblies_are_excluded_by_name_or_pattern(bool useRegex, string assembly, bool expected) =>
        Assert.Equal(expected, new GameSettings.ExcludeAssembly { Name = "Game.Tests", UseRegex = useRegex }.IsMatch(assembly));

    [Fact]
    public void Settings_can_name_only_the_games_own_classes_as_services()
    {
        Assert.Equal(typeof(Found), new ServiceType(typeof(Found).FullName).Type);
        Assert.Null(new ServiceType("System.Diagnostics.Process").Type);
        Assert.Equal(("<Not Found> (Gone)", "<None>"), (new ServiceType("Gone").ToString(), new ServiceType(" ").ToString()));
        Assert.Equal(ServiceType.None, new ServiceType(" "));
    }
}
