using System.Security.Cryptography;
using System.Text;
using Engine;

namespace Larkspur.SaveData;

/// <summary>
/// Enciphers with AES-256 in CBC mode. The key comes from one word of the settings file (SHA-256), the starting block from the
/// other (MD5). It keeps saves from being read and changed at a glance; it is no protection against whoever has the settings.
/// </summary>
public sealed class EncryptionProcessor : DataProcessorBase
{
    [Authored] string primaryKey = "", secondaryKey = "";
    [Authored] PaddingMode paddingMode = PaddingMode.PKCS7;

    [NotAuthored] public string? PrimaryKey { get => primaryKey; set => primaryKey = value ?? ""; }
    [NotAuthored] public string? SecondaryKey { get => secondaryKey; set => secondaryKey = value ?? ""; }
    [NotAuthored] public PaddingMode PaddingMode { get => paddingMode; set => paddingMode = value; }

    public override Stream LoadData(Stream _input)
    {
        using var cipher = CreateCipher();
        return new CryptoStream(_input, cipher.CreateDecryptor(), CryptoStreamMode.Read);
    }

    public override Stream SaveData(Stream _output)
    {
        using var cipher = CreateCipher();
        return new CryptoStream(_output, cipher.CreateEncryptor(), CryptoStreamMode.Write);
    }

    public override void CloseStream(Stream _stream)
    {
        if (_stream is not CryptoStream cipherStream) throw new ArgumentException("EncryptionProcessor can't close a stream that is not one of its cipher streams");
        if (cipherStream.CanWrite && !cipherStream.HasFlushedFinalBlock) cipherStream.FlushFinalBlock();
        cipherStream.Dispose();
    }

    Aes CreateCipher()
    {
        if (primaryKey == "" || secondaryKey == "") throw new InvalidOperationException($"{this} has no key words: set primaryKey and secondaryKey in its settings file");
        var cipher = Aes.Create();
        cipher.Mode = CipherMode.CBC;
        cipher.Padding = paddingMode;
        cipher.Key = SHA256.HashData(Encoding.UTF8.GetBytes(primaryKey));
        cipher.IV = MD5.HashData(Encoding.UTF8.GetBytes(secondaryKey));
        return cipher;
    }
}
