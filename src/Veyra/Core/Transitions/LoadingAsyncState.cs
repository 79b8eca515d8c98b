using Larkspur.GameFramework;

namespace Veyra.Core;

/// <summary>A state that can be entered behind a loading transition.</summary>
public class LoadingAsyncState(string _name, Func<Task?> _onEnterAsync, LoadingTransitionId _loadingTransitionId, bool _showLoadingTransition) : AsyncState(_name, _showLoadingTransition
    ? () => Service.Get<ILoadingTransitionService>().ShowLoadingTransition(_onEnterAsync, _loadingTransitionId, LoadingTransitionType.Default)
    : _onEnterAsync);
