using System.Numerics;
using Veyra.Core;

namespace Veyra.Match3;

// Explosions add to the trauma, which wears off. The shake grows with its cube, so that small ones hardly show.
partial class Match3CameraService
{
    [Authored] float maxAngularShake;
    [Authored] float angularShakeFrequency;
    [Authored] float maxTranslationalShake;
    [Authored] float translationalShakeFrequency;
    [Authored] float shakeTraumaReduceRate = 1;

    /// <summary>From 0 to 1.</summary>
    float currentShakeTrauma;
    bool cameraShakeEnabled, isShaken;

    public void ShakeCamera(float _amount) => currentShakeTrauma = Math.Clamp(currentShakeTrauma + _amount, 0, 1);

    public void DisableCameraShake()
    {
        cameraShakeEnabled = false;
        currentShakeTrauma = 0;
        SetShakeCameraOffset(Vector3.Zero, 0);
    }

    protected override void Update()
    {
        if (Input.WasPressed(Key.S) && VeyraServerSettings.SettingsLoaded && VeyraServerSettings.Settings.DebugToolsEnabled) ShakeCamera(0.3f);
        if (!cameraShakeEnabled || mainCamera == null) return;
        currentShakeTrauma = Math.Max(0, currentShakeTrauma - Clock.DeltaTime * shakeTraumaReduceRate);
        if (currentShakeTrauma == 0)
        {
            if (isShaken) SetShakeCameraOffset(Vector3.Zero, 0);
            return;
        }
        float strength = currentShakeTrauma * currentShakeTrauma * currentShakeTrauma, time = (float)Clock.Time;
        float Shake(float most, float frequency, float row) => strength * most * (2 * Noise.Perlin(time * frequency, row) - 1);
        SetShakeCameraOffset(
            new(Shake(maxTranslationalShake, translationalShakeFrequency, 1000.5f), Shake(maxTranslationalShake, translationalShakeFrequency, 2000.5f), 0),
            Shake(maxAngularShake, angularShakeFrequency, 0.5f));
    }

    void SetShakeCameraOffset(Vector3 offset, float angle)
    {
        isShaken = offset != Vector3.Zero || angle != 0;
        if (mainCamera == null) return;
        mainCamera.Transform.Position = cameraRootPosition + offset;
        mainCamera.Transform.LocalRotation = angle;
        if (levelPanel.OrNull() is not { } panel) return;
        // The interface keeps its place on the screen. What stands beside the board trembles with it.
        panel.LocalRotation = -angle / 2;
        panel.LocalPosition = -offset / panel.WorldScale.X;
    }
}
