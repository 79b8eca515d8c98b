using Larkspur.GameFramework;
using Larkspur.UIPanels;
using Veyra.Core;
using Veyra.Store;

namespace Bench;

static class StoreFrames
{
    const int FramesOfOpening = 40;

    [Measurement("store", "the frames of the store as it opens and at rest, and of the purchase dialog", "[gl]")]
    static void Run(string[] arguments)
    {
        using var stage = new Stage(arguments);
        stage.StartGame();
        Service.Get<UIPanelService>().Show(UIPanelIds.Store);
        stage.Report("opening", FramesOfOpening);
        stage.Report("at rest");
        _ = Service.Get<IStoreService>().Purchase("vx_coinpack_three");
        stage.Report("the till prints", FramesOfOpening);
        stage.Report("the till at rest");
    }
}
