using Larkspur.GameFramework;

namespace Veyra.Core;

/// <summary>A state that is nothing but a transition.</summary>
public class LoadingTransitionState(string _name, Func<Task?>? _onEnterAsync) : AsyncState(_name, _onEnterAsync);
