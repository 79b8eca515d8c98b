namespace Larkspur.UIPanels;

/// <summary>Shows how a panel comes and goes. Each task ends with its animation, unless another one takes its place.</summary>
public interface IPanelAnimationHandler
{
    Task TurnOn();
    Task TurnOff();
}
