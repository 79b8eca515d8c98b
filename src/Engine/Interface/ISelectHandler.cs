namespace Engine;

/// <summary>Hears when its object becomes the one that typed text and keys are meant for, and when it no longer is.</summary>
public interface ISelectHandler
{
    void OnSelect();
    void OnDeselect();
}
