namespace Larkspur.Widgets;

public partial class FlyoutParticles
{
    /// <summary>Hears how many of the most possible particles have arrived.</summary>
    public delegate void OnParticlesDestroyedDelegate(int arrived, int maximum);
}
