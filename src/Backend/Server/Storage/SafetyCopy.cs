using System.Security.Cryptography;
using Microsoft.Data.Sqlite;

namespace Backend.Server;

/// <summary>
/// A copy of one device's saved game, made each time that is closed. Nothing changes the file until somebody logs in again, so any other
/// difference between the two is damage, even if each page is valid: a single bit turns one coat into another.
/// </summary>
sealed class SafetyCopy(string path)
{
    const int HashBytes = SHA256.HashSizeInBytes;

    readonly string copy = path + ".copy", made = path + ".new";

    /// <summary>The file's content, a hash of its logins, and a hash of both. Null if there is no intact copy.</summary>
    byte[]? Content => field ??= Read(copy) is { Length: > 2 * HashBytes } content
        && SHA256.HashData(content.AsSpan(..^HashBytes)).AsSpan().SequenceEqual(content.AsSpan(^HashBytes..)) ? content : null;

    /// <summary>Whether the database is a saved game, even when it is opened like any other.</summary>
    public bool IsMade => File.Exists(copy);

    public DateTime MadeAt => File.GetLastWriteTime(copy);

    /// <summary>A log means that the game was killed, or is running twice: the file may be older or newer than the copy.</summary>
    bool HasLog => new FileInfo(path + "-wal") is { Exists: true, Length: > 0 };

    /// <summary>Check this before opening the database: closing a second handle to the file would release its locks.</summary>
    public bool Differs => !HasLog && Content is { } content && Read(path) is { } now && !IsCopied(now, content);

    /// <summary>Whether nobody has logged in since the copy was made.</summary>
    public bool Knew(byte[] logins) =>
        Content is { } content && content.AsSpan(content.Length - 2 * HashBytes, HashBytes).SequenceEqual(logins);

    /// <summary>Replaces the copy, once the database is closed. If the disk is full, the previous copy stays.</summary>
    public void Keep(byte[] logins)
    {
        if (logins.Length != HashBytes || HasLog) return;
        try
        {
            byte[] content = [.. File.ReadAllBytes(path), .. logins];
            File.WriteAllBytes(made, [.. content, .. SHA256.HashData(content)]);
            File.Move(made, copy, overwrite: true);
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException) { TryDelete(); }
    }

    /// <summary>Replaces the damaged file with the copy. The file is kept under another name, with its log.</summary>
    /// <param name="inspect">Throws if the copy is no better.</param>
    /// <exception cref="DatabaseException">The copy is good, but can't be restored now.</exception>
    public bool TryPutBack(Action<string> inspect)
    {
        if (Content is not { } content) return false;
        try
        {
            File.WriteAllBytes(made, content[..^(2 * HashBytes)]);
            inspect(made);
            if (IsCopied(Read(path), content)) return true;         // by another start of the game, at the same moment
            string aside = path + ".damaged";
            for (int number = 2; File.Exists(aside); number++) aside = $"{path}.damaged-{number}";
            if (HasLog) File.Move(path + "-wal", aside + "-wal");
            if (File.Exists(path)) File.Move(path, aside);
            DeleteWithLog(path);
            File.Move(made, path);
            return true;
        }
        catch (Exception failure) when (failure is DatabaseException or SqliteException) { return false; }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
        {
            throw new DatabaseException($"The database {path} is damaged, and its copy can't take its place. {failure.Message}", failure);
        }
        finally { TryDelete(); }
    }

    static bool IsCopied(ReadOnlySpan<byte> file, ReadOnlySpan<byte> content) => file.SequenceEqual(content[..^(2 * HashBytes)]);

    /// <summary>A file that a virus scanner or a backup holds open stays until it is overwritten.</summary>
    void TryDelete()
    {
        try { DeleteWithLog(made); }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException) { }
    }

    static void DeleteWithLog(string file)
    {
        foreach (string ending in (string[])["", "-wal", "-shm"]) File.Delete(file + ending);
    }

    /// <summary>Works even while the game has the file open. Null if it can't be read.</summary>
    static byte[]? Read(string file)
    {
        try
        {
            using var stream = new FileStream(file, FileMode.Open, FileAccess.Read, FileShare.ReadWrite | FileShare.Delete);
            byte[] content = new byte[stream.Length];
            stream.ReadExactly(content);
            return content;
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException) { return null; }
    }
}
