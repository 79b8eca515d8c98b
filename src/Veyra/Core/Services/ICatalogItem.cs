namespace Veyra.Core;

/// <summary>Something that the server can give or sell.</summary>
public interface ICatalogItem
{
    string ItemId { get; }
}
