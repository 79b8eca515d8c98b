using Larkspur.Events;
using Larkspur.GameFramework;
using Veyra.Core;
using Veyra.Events;
using Veyra.StoryScenes;
using Veyra.Tutorial;
using Veyra.UI;

namespace Bench;

static class SceneFrames
{
    const int FramesForATap = 40, FramesToRest = 120;

    [Measurement("scene", "the frames of a scene that is read quickly, always choosing the first answer", "[ADDRESS] [gl]")]
    static void Run(string[] arguments)
    {
        using var stage = new Stage(arguments);
        stage.StartGame();
        var cover = Service.Get<ILoadingTransitionService>();
        stage.StepUntil(() => !cover.IsCovering);
        Service.Get<FTUEService>().ToggleFTUEEnabled(false);

        var controller = NarrativeController.Instance;
        string address = arguments.FirstOrDefault(word => word != "gl") ?? "stories/chapter-0/0-2";
        EventManager.Fire(controller, new RequestNarrativeViaAddressableKey { narrativeAddress = address });
        stage.Report("the scene opens", 2 * FramesToRest);
        stage.StepUntil(() => !cover.IsCovering);
        int frame = 0;
        stage.Report("it is read", 60 * FramesForATap, () =>
        {
            if (++frame % FramesForATap != 0) return;
            InputFeed.Press(Key.Space);
            InputFeed.Release(Key.Space);
            controller.GetComponentsInChildren<NarrativeDialogueChoiceButton>().Find(answer => answer.IsAvailable)?.UI_WhenChoiceSelected();
        });
        stage.Step(FramesToRest);
        stage.Report("a line waits", FramesToRest);
    }
}
