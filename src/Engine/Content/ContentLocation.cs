namespace Engine;

/// <summary>Where one piece of content is to be found.</summary>
/// <param name="PrimaryKey">Its address.</param>
/// <param name="InternalId">The file or web address behind it.</param>
/// <param name="ContentType">What loading it gives.</param>
public sealed record ContentLocation(string PrimaryKey, string InternalId, Type ContentType);
