namespace Engine;

/// <summary>Is asked in every frame while its object is selected, to read keys and text from <see cref="Input"/>.</summary>
public interface ITypingHandler
{
    void OnTyping();
}
