using System.Text;

namespace Veyra.Match3;

partial class Match3Level
{
    /// <summary>The tables of one binary level: texts, and the assets that it refers to. Its body holds only their numbers.</summary>
    public sealed class BinarySerializeData
    {
        const int MostCachedTexts = 255;

        readonly Dictionary<SettingsAsset, int> referenceMap = [];
        readonly List<SettingsAsset> orderedReferenceList = [];
        readonly Dictionary<string, int> stringMap = [];
        readonly List<string> orderedStringList = [];
        string[] loadedStringMap = [];

        /// <summary>The assets read from a file, by their number.</summary>
        public SettingsAsset[] LoadedReferenceMap { get; private set; } = [];

        /// <summary>What was referred to while writing, in the order of its numbers.</summary>
        public IReadOnlyList<SettingsAsset> OrderedReferenceList => orderedReferenceList;

        /// <summary>The texts met while writing, in the order of their numbers.</summary>
        public IReadOnlyList<string> OrderedStringList => orderedStringList;

        public static void WriteString(MemoryStream _stream, string _text)
        {
            byte[] bytes = Encoding.ASCII.GetBytes(_text);
            _stream.WriteUShortSafe(bytes.Length);
            _stream.Write(bytes);
        }

        public static string ReadString(MemoryStream _stream)
        {
            var bytes = new byte[_stream.CheckCount(_stream.ReadUShort(), 1, "letters")];
            _stream.ReadExactly(bytes);
            return Encoding.ASCII.GetString(bytes);
        }

        /// <summary>Writes the text's number in the table. Once that is full, further texts are written as they stand, after a 0.</summary>
        public void WriteStringCache(MemoryStream _stream, string _text)
        {
            if (!stringMap.TryGetValue(_text, out int index) && orderedStringList.Count < MostCachedTexts)
            {
                stringMap[_text] = index = orderedStringList.Count;
                orderedStringList.Add(_text);
            }
            else if (!stringMap.ContainsKey(_text))
            {
                _stream.WriteByte(0);
                WriteString(_stream, _text);
                return;
            }
            _stream.WriteByteSafe(index + 1);
        }

        public string ReadStringCache(MemoryStream _stream)
        {
            int number = _stream.ReadByte();
            if (number == 0) return ReadString(_stream);
            return number > 0 && number <= loadedStringMap.Length ? loadedStringMap[number - 1]
                : throw new InvalidDataException($"The level data is damaged at byte {_stream.Position}: there is no text {number} among {loadedStringMap.Length}.");
        }

        public void WriteReference(MemoryStream _stream, SettingsAsset _asset)
        {
            if (!referenceMap.TryGetValue(_asset, out int id))
            {
                referenceMap[_asset] = id = orderedReferenceList.Count;
                orderedReferenceList.Add(_asset);
            }
            _stream.WriteByteSafe(id);
        }

        public T ReadAssetReference<T>(MemoryStream _stream) where T : SettingsAsset
        {
            int id = _stream.ReadByte();
            if (id < 0 || id >= LoadedReferenceMap.Length) throw new InvalidDataException($"Reference ID is out of bounds! {id} >= {LoadedReferenceMap.Length}");
            var asset = LoadedReferenceMap[id];
            return asset as T ?? throw new InvalidDataException($"Reference is is wrong type, expected {typeof(T).Name} but got {asset.GetType().Name} for asset {asset}");
        }

        /// <summary>Reads the texts, and the keys of the assets, which are then loaded together.</summary>
        public async Task LoadReferencesAndCache(MemoryStream _stream)
        {
            loadedStringMap = ReadStrings(_stream, "texts");
            string[] keys = ReadStrings(_stream, "assets");
            var loads = Array.ConvertAll(keys, Load);
            try { LoadedReferenceMap = await Task.WhenAll(loads); }
            catch
            {
                foreach (var load in loads)
                    if (load.IsCompletedSuccessfully) ContentCatalogue.Release(load.Result);
                throw;
            }

            static async Task<SettingsAsset> Load(string key)
            {
                var asset = await ContentCatalogue.LoadAsync<SettingsAsset>(key);
                return asset.OrNull() ?? throw new InvalidDataException("Asset is null with name: " + key);
            }
        }

        static string[] ReadStrings(MemoryStream stream, string what)
        {
            var texts = new string[stream.CheckCount(stream.ReadByte(), sizeof(ushort), what)];
            for (int i = 0; i < texts.Length; i++) texts[i] = ReadString(stream);
            return texts;
        }
    }
}
