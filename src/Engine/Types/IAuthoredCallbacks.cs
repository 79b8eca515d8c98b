namespace Engine;

/// <summary>For records whose working form differs from their authored fields, such as a map that is stored as two lists.</summary>
public interface IAuthoredCallbacks
{
    /// <summary>Runs before the authored fields are read, for instance for a copy.</summary>
    void BeforeStoring();

    /// <summary>Runs after the authored fields were filled.</summary>
    void AfterLoading();
}
