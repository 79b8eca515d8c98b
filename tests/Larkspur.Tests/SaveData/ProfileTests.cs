using Engine;
using Larkspur.SaveData;

namespace Larkspur.Tests;

public sealed class ProfileTests : LarkspurTest
{
    public sealed class Diary : DataProfile
    {
        public int pages = 3;
    }

    readonly DataManager manager = SettingsAsset.Create<DataManager>("Manager");

    static string FilePath => Path.Combine(AppFolders.Data, "SaveData", "default.data");

    static DataProcessingBlock Block(params DataProcessorBase[] processors) => new() { Processors = processors };

    static EncryptionProcessor Cipher(string word = "SealingWax") => new() { PrimaryKey = word, SecondaryKey = "Envelope" };

    public static readonly TheoryData<string, DataProcessorBase[]> Chains = new()
    {
        { "plain", [] },
        { "gzip", [new CompressionProcessor()] },
        { "gzip of cipher", [new CompressionProcessor(), Cipher()] },
        { "cipher of gzip", [Cipher(), new CompressionProcessor()] },
        { "zero padding", [new EncryptionProcessor { PrimaryKey = "a", SecondaryKey = "b",
            PaddingMode = System.Security.Cryptography.PaddingMode.Zeros }] },
    };

    [Theory, MemberData(nameof(Chains))]
    public void A_saved_profile_loads_unchanged_with_any_compression_or_encryption(string chain, DataProcessorBase[] processors)
    {
        manager.ProcessingBlock = Block(processors);
        var diary = manager.GetProfile<Diary>()!;
        diary.pages = 8;
        diary.WriteKey("mood", "happy, \"mostly\"");
        diary.WriteKey("share", 1.5f);
        diary.WriteKey("open", true);
        Assert.True(diary.SaveProfile());
        Assert.True(manager.CloseProfile());
        Assert.Equal(chain.StartsWith("gzip"), File.ReadAllBytes(FilePath) is [0x1F, 0x8B, ..]);

        var again = manager.GetProfile<Diary>()!;
        Assert.NotSame(diary, again);
        Assert.Equal((8, "happy, \"mostly\"", 1.5f, true, 0), (again.pages, again.ReadKeyedString("mood"), again.ReadKeyedFloat("share"),
            again.ReadKeyedBool("open"), again.ReadKeyedInt("mood")));
    }

    [Fact]
    public void An_empty_profile_is_saved_as_JSON_with_a_byte_order_mark()
    {
        manager.GetProfile<DataProfile>();
        manager.CloseProfile();
        Assert.Equal([0xEF, 0xBB, 0xBF, .. "{\"keyedData\":[]}"u8], File.ReadAllBytes(FilePath));
    }

    [Fact]
    public void A_failed_save_or_load_leaves_the_profile_file_unchanged()
    {
        manager.GetProfile<Diary>()!.WriteKey("a", 1);
        manager.SaveProfile();
        var before = File.ReadAllBytes(FilePath);
        manager.ProcessingBlock = Block(new EncryptionProcessor());       // without keys
        Assert.False(manager.CloseProfile());
        Assert.True(manager.HasLoadedProfile());
        Assert.Equal(before, File.ReadAllBytes(FilePath));

        manager.CloseProfile(_saveBeforeClose: false);
        manager.ProcessingBlock = Block(Cipher());
        Assert.Null(manager.GetProfile<Diary>());
        Assert.Equal(before, File.ReadAllBytes(FilePath));
    }

    [Theory]
    [InlineData("../out", "SaveData/")]
    [InlineData("fine", "../../elsewhere")]
    [InlineData("fine", "/etc")]
    public void A_profile_path_that_leaves_its_folder_is_refused(string name, string folder) =>
        Assert.Throws<ArgumentException>(() => DataIOUtility.GetStoragePath(name, "data", folder));

    [Fact]
    public void Invalid_profile_records_are_skipped_and_reported()
    {
        Directory.CreateDirectory(Path.GetDirectoryName(FilePath)!);
        File.WriteAllText(FilePath,
            """
            {"keyedData":[{"key":"a","type":0,"data":"1"},{"key":"a","type":0,"data":"2"},{"key":"b","type":0,"data":"x"},
              {"type":2,"data":"y"},{"key":"c","type":9,"data":"z"},{"key":"d","type":3,"data":"TRUE"}]}
            """);
        var profile = manager.GetProfile<DataProfile>()!;
        Assert.Equal((1, false, false, true),
            (profile.ReadKeyedInt("a"), profile.ContainsKey("b"), profile.ContainsKey("c"), profile.ReadKeyedBool("d")));
        Assert.Equal(4, Log.Count(line => line.Kind == LogKind.Error));
    }

    [Fact]
    public void Several_profiles_can_be_open_at_once_and_are_saved_separately()
    {
        var many = SettingsAsset.Create<MultiDataManager>("Many");
        many.GetProfile<Diary>("ann")!.pages = 5;
        many.GetProfile<DataProfile>("bob")!.WriteKey("x", 1);
        Assert.Throws<InvalidCastException>(() => many.GetProfile<Diary>("bob"));
        Assert.True(many.CloseAllProfiles());
        Assert.Equal(5, many.GetProfile<Diary>("ann")!.pages);
        Assert.True(many.DeleteProfileData());
        Assert.False(many.DeleteProfileData());
    }
}
