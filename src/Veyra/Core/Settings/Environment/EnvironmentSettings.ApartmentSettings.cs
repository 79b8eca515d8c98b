using Larkspur.Localisation;

namespace Veyra.Core;

public sealed partial class EnvironmentSettings
{
    public struct ApartmentSettings
    {
        public ApartmentType ApartmentType;

        /// <summary>In credits.</summary>
        public int Cost;

        public int UnlockChapter;
        public LocID Name;

        /// <summary>The items that come with it. Whoever owns them owns the apartment.</summary>
        public string[] DefaultItems;

        public ApartmentArrangement Arrangement;

        public readonly int GetApartmentTypeID() => (int)ApartmentType;

        public readonly int GetHomeIndex() => (int)Arrangement;
    }
}
