namespace Engine;

/// <summary>A record whose live form differs from its authored fields: it fills them before they are stored or copied, and reads them afterwards.</summary>
public interface IStoredAsFields
{
    void BeforeStoring();
    void AfterLoading();
}
