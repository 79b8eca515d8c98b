using Engine;

namespace Larkspur.Utilities;

/// <summary>An authored reference to any object that implements an interface; code may put another in its place.</summary>
public abstract class SerialisableInterface<T> : SerialisableInterfaceBase where T : class
{
    T? overrideInterface;

    public T? Interface
    {
        get => overrideInterface ?? reference as T;
        set => overrideInterface = value;
    }

    public void SetReference<TObject>(TObject _reference) where TObject : EngineObject, T => reference = _reference;

    public static Type GetInterfaceType() => typeof(T);

    public static implicit operator T?(SerialisableInterface<T> _reference) => _reference.Interface;
    public static implicit operator bool(SerialisableInterface<T>? _reference) => _reference?.Interface is not null;
}
