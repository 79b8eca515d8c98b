using System.Text;

namespace Engine;

/// <summary>Stands where a picture should be that can't be read.</summary>
static class MissingPicture
{
    const string Drawing = """
        <svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 108 108">
          <rect x="12" y="12" width="84" height="84" rx="16" fill="#9A93B8" fill-opacity="0.5" stroke="#565488" stroke-width="4"/>
          <path d="M38 38l32 32M70 38l-32 32" stroke="#565488" stroke-width="6" stroke-linecap="round"/>
        </svg>
        """;

    static Sprite? made;

    public static Sprite Sprite => made.OrNull() ?? (made = new(new VectorPicture(new MemoryStream(Encoding.UTF8.GetBytes(Drawing)), "Missing picture")) { OwnsPicture = true });
}
