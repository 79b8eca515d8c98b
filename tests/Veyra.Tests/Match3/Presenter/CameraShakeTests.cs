using System.Numerics;
using Larkspur.GameFramework;
using Veyra.Core;
using Veyra.Match3;

namespace Veyra.Tests.Match3;

public sealed class CameraShakeTests : LevelOnScreen
{
    [Fact]
    public void The_side_columns_shake_with_the_board_and_return_to_rest()
    {
        Show("rgry", "gbgb", "ryrg");
        var (camera, panel) = (Camera.Main!.Transform, Panels.GetPanel(UIPanelIds.Match3).Transform);
        var rest = camera.Position;

        Service.Get<Match3CameraService>().ShakeCamera(1);
        Frames(3);
        var shift = camera.Position - rest;
        Assert.True(shift.Length() > 0.001f, "The picture doesn't shake.");
        Assert.True(Vector3.Distance(-shift, panel.LocalPosition * panel.WorldScale.X) < 0.001f, "The columns don't go with the board.");

        Frames(180);
        Assert.Equal((rest, Vector3.Zero), (camera.Position, panel.LocalPosition));
    }
}
