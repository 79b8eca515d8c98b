using BenchmarkDotNet.Attributes;
using Larkspur.GameFramework;
using Larkspur.UIPanels;
using Veyra.Core;

namespace Bench;

/// <summary>The game's own panels: creating them all, as every start does, and showing and hiding one, without the drawing.</summary>
[MemoryDiagnoser]
public class PanelBenchmarks
{
    [GlobalSetup]
    public void Open()
    {
        TypeCatalogue.Load(typeof(UIPanel).Assembly, typeof(UIPanelIds).Assembly);
        EngineLog.WritesToTerminal = false;
        Background.RunsInline = true;
        ContentCatalogue.Open(Stage.Content);
        Start();
    }

    [Benchmark]
    public int Start()
    {
        GameLoop.Restart();
        ContentCatalogue.InstantiateAsync("scenes/boot").Forget();
        while (!GameFrameworkBootstrapper.FrameworkInitialised) GameLoop.Step(1 / 60f);
        return Service.Get<UIPanelService>().GetPanels<UIPanel>().Length;
    }

    [Benchmark]
    public void ShowAndHide()
    {
        var panels = Service.Get<UIPanelService>();
        panels.Show(UIPopupIds.PopupErrorRetry);
        GameLoop.Step(1 / 60f);
        panels.Hide(UIPopupIds.PopupErrorRetry);
        GameLoop.Step(1);
        GameLoop.Step(1);
    }
}
