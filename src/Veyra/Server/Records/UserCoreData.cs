using System.Globalization;
using Larkspur.Versioning;
using Newtonsoft.Json;
using Veyra.Core;

namespace Veyra.Server;

/// <summary>Level, lives, name and totals. The server owns most of these members, and ignores them in the game's saves.</summary>
[JsonObject(MemberSerialization.OptIn)]
public sealed class UserCoreData : SafeSaveObject
{
    /// <summary>The format that this program writes.</summary>
    public const int SaveDataVersion = 3;

    public override string ObjectId => "UserCoreData";
    public override UserDataStorageType StorageType => UserDataStorageType.SmallAndFast;

    [JsonProperty] public int SaveVersion { get; set; } = SaveDataVersion;
    [JsonProperty("Ver")] public string AppVersion => CurrentBundleVersion.Version;
    [JsonProperty] public UserLives Lives { get; set; } = new();

    /// <summary>The next level to play. It stops at one above the last level.</summary>
    [JsonProperty] public int Match3Level { get; set; } = 1;

    [JsonProperty("Rep")] public int Reputation { get; set; }
    [JsonProperty("PEPts")] public int ProgressionEventLevelPoints { get; set; }
    [JsonProperty("PEGPts")] public int ProgressionEventGemPoints { get; set; }
    [JsonProperty("SPPts")] public int SeasonPassPoints { get; set; }

    /// <summary>The next endless level to play, from 1, once <see cref="Match3Level"/> has stopped.</summary>
    [JsonProperty("ELevel")] public int EndlessMatch3Level { get; set; } = 1;

    [JsonProperty("ESeed")] public uint EndlessModeLeaderboardSeed { get; set; }
    [JsonProperty("EBest")] public EBestValues EndlessBest { get; set; } = EBestValues.Unset;
    [JsonProperty("EDeb")] public bool ForceEndEvent { get; set; }
    [JsonProperty("ECumul")] public int EndlessCumulativeScore { get; set; }

    /// <summary>The highest chapter whose gate has been opened.</summary>
    [JsonProperty("ChUnlk")] public int UnlockedStoryChapter { get; set; }

    [JsonProperty("CR")] public int CurrentRoom { get; set; }

    /// <summary>Levels won in a row.</summary>
    [JsonProperty] public int Streak { get; set; }

    [JsonProperty] public string FirstName { get; set; } = "Robin";
    [JsonProperty] public string LastName { get; set; } = "Smith";
    [JsonProperty] public int TotalCoinsEarned { get; set; }
    [JsonProperty] public int TotalCoinsPurchased { get; set; }
    [JsonProperty] public int TotalStarsEarned { get; set; }
    [JsonProperty] public int TotalCoinTokensEarned { get; set; }
    [JsonProperty] public int TotalCoinTokensPurchased { get; set; }

    /// <summary>Real money, in cents, as is <see cref="HighestRMSpend"/>.</summary>
    [JsonProperty] public int TotalRMSpend { get; set; }

    [JsonProperty] public int HighestRMSpend { get; set; }
    [JsonProperty] public int TotalItemsPurchased { get; set; }

    /// <summary>In seconds.</summary>
    [JsonProperty] public float PlayTime { get; set; }

    [JsonProperty] public int PiggyBank { get; set; }
    [JsonProperty] public int ClaimedPiggyBankLvl { get; set; }
    [JsonProperty] public int LastMatch3Rwrd { get; set; }
    [JsonProperty] public bool PreWarmerReceived { get; set; }
    [JsonProperty("CMpts")] public int CompetitionPoints { get; set; }
    [JsonProperty("CMGroup")] public string? CompetitionGroupID { get; set; }

    public string FullName => $"{FirstName} {LastName}";
    public bool IsNewData => Match3Level == 1 && string.IsNullOrWhiteSpace(FullName);
    public float AverageRMSpend => TotalItemsPurchased < 1 ? 0 : (float)TotalRMSpend / TotalItemsPurchased;

    bool IsBeyondLastLevel => Match3Level > VeyraServerSettings.Settings.MaxMatch3Level;

    public void ProgressToNextLevel()
    {
        if (IsBeyondLastLevel) EndlessMatch3Level++;
        else Match3Level++;
    }

    public void ProgressToPrevLevel()
    {
        if (IsBeyondLastLevel && EndlessMatch3Level > 1) EndlessMatch3Level--;
        else Match3Level = Math.Max(1, Match3Level - 1);
    }
}

/// <summary>The player's best result in a competition.</summary>
public enum EBestValues { Unset = -1, Percentile5 = 0, Percentile10 = 1, Percentile20 = 2, Participation = 3 }

/// <summary>Reads integers in all the forms that the server's scripts have written over time: also null, decimals and strings.</summary>
public sealed class CoreDataJsonConverter : JsonConverter
{
    public override bool CanWrite => false;

    public override bool CanConvert(Type objectType) => objectType == typeof(int);

    public override object ReadJson(JsonReader reader, Type objectType, object? existingValue, JsonSerializer serializer) =>
        reader.TokenType is JsonToken.StartObject or JsonToken.StartArray
            ? throw new JsonSerializationException($"'{reader.Path}' is no number.")
            : Convert.ToInt32(reader.Value, CultureInfo.InvariantCulture);

    public override void WriteJson(JsonWriter writer, object? value, JsonSerializer serializer) =>
        throw new NotImplementedException("Records are written without this converter.");
}
