using System.Buffers.Binary;
using System.IO.Compression;
using System.IO.Hashing;
using Everglow.Engine.Animation;
using Everglow.Engine.Graphics;

namespace Everglow.Engine.Resources;

/// <summary>Reads a downloaded archive, on any thread. Its contents are not trusted: sizes, counts and paths are checked.</summary>
static class ArchiveReader
{
    const int MostFiles = 4000, LongestName = 200;
    const long MostBytes = 256 << 20, MostPixels = 128 << 20;

    /// <summary>
    /// Unpacks an archive, reads its templates and animator sets, and starts decoding its images, which are also added to a list.
    /// </summary>
    /// <param name="stream">A file with images stays open after this, because they are read again when they are needed again.</param>
    public static Catalog Read(Stream stream, List<Texture> pictures, CancellationToken cancel)
    {
        CheckCount(stream);
        var zip = new ZipArchive(stream, ZipArchiveMode.Read);
        var files = new List<ContentFile>();
        var packedPictures = new List<(ContentFile File, ZipArchiveEntry Entry)>();
        var names = new HashSet<string>(StringComparer.OrdinalIgnoreCase);
        long bytesLeft = MostBytes, pixelsLeft = MostPixels;
        foreach (var entry in zip.Entries)
        {
            cancel.ThrowIfCancellationRequested();
            if (entry.FullName.EndsWith('/') && entry.Length == 0) continue;
            CheckName(entry.FullName);
            if (!names.Add(entry.FullName)) throw new InvalidDataException($"it holds '{entry.FullName}' twice");
            if (entry.FullName.EndsWith(".png", StringComparison.OrdinalIgnoreCase))
            {
                // Only the decoded texture stays in memory.
                files.Add(new(entry.FullName, static () => throw new InvalidDataException("its archive has been unloaded")));
                packedPictures.Add((files[^1], entry));
                continue;
            }
            var content = Unpack(entry, ref bytesLeft);
            files.Add(new(entry.FullName, content.Open));
        }
        var catalog = new Catalog(static () => Library.Catalog, true) { IsArchive = true };
        catalog.Add(files);
        bool staysOpen = stream is FileStream && packedPictures.Count > 0;
        using var finished = staysOpen ? null : zip;
        foreach (var (file, entry) in packedPictures)
        {
            cancel.ThrowIfCancellationRequested();
            var content = Unpack(entry, ref bytesLeft);
            CheckSize(file, content.Content, ref pixelsLeft);
            // Without a file the unpacked picture stays, and not the whole download.
            var picture = staysOpen ? new PackedPicture(entry, content) : null;
            pictures.Add(catalog.DecodeAhead(file, picture != null ? picture.Open : content.Open));
            pictures[^1].Unpack();
            picture?.Rest();
        }
        // Else they would be read in the middle of the frame that first needs them.
        foreach (var kind in (Type[])[typeof(AnimatorSet), typeof(Template)])
            foreach (string name in catalog.NamesOf(kind))
            {
                cancel.ThrowIfCancellationRequested();
                (catalog.LoadHere(kind, name) as Template)?.LoadContent(catalog.Fault);
            }
        return catalog;
    }

    /// <summary>Checks the number of entries before the library creates an object for each.</summary>
    static void CheckCount(Stream stream)
    {
        const int end = 22, longestComment = ushort.MaxValue;
        byte[] tail = new byte[Math.Min(stream.Length, end + longestComment)];
        stream.Seek(-tail.Length, SeekOrigin.End);
        stream.ReadExactly(tail);
        int at = tail.AsSpan().LastIndexOf("PK\x05\x06"u8);
        if (at < 0 || at + end > tail.Length) throw new InvalidDataException("it is damaged or no archive");
        int count = BinaryPrimitives.ReadUInt16LittleEndian(tail.AsSpan(at + 10));
        uint length = BinaryPrimitives.ReadUInt32LittleEndian(tail.AsSpan(at + 12)),
            start = BinaryPrimitives.ReadUInt32LittleEndian(tail.AsSpan(at + 16));
        if (start + (long)length != stream.Length - tail.Length + at) throw new InvalidDataException("it is damaged");
        if (count > MostFiles || length > MostFiles * (LongestName + 100))
            throw new InvalidDataException($"it holds more than {MostFiles} files");
        stream.Position = 0;
    }

    static void CheckName(string name)
    {
        if (name.Length > LongestName) throw new InvalidDataException($"a name in it is longer than {LongestName} letters");
        bool isPlain = !name.Any(letter => letter is '\\' or ':' || char.IsControl(letter))
            && name.Split('/').All(part => part is not ("" or "." or ".."));
        if (!isPlain) throw new InvalidDataException($"it holds a file with the name '{name}'");
        if (Path.GetExtension(name).ToLowerInvariant() is not (".xml" or ".png" or ".ogg"))
            throw new InvalidDataException($"it holds '{name}', which is neither XML, PNG nor OGG");
    }

    static UnpackedFile Unpack(ZipArchiveEntry entry, ref long left)
    {
        if (entry.Length > left) throw new InvalidDataException($"it unpacks to more than {MostBytes >> 20} MB");
        left -= entry.Length;
        return Unpack(entry);
    }

    /// <summary>Throws if the file has another length or content than the archive says.</summary>
    internal static UnpackedFile Unpack(ZipArchiveEntry entry)
    {
        var file = new UnpackedFile(entry.Length);
        var content = file.Content;
        using var stream = entry.Open();
        int read = stream.ReadAtLeast(content, content.Length, false);
        // The sizes in the zip's directory may be wrong.
        if (read < content.Length || stream.ReadByte() >= 0 || Crc32.HashToUInt32(content) != entry.Crc32)
            throw new InvalidDataException($"'{entry.FullName}' in it is damaged");
        GC.KeepAlive(file);
        return file;
    }

    /// <summary>Checks the size in the header of a PNG file before memory is allocated for it.</summary>
    static void CheckSize(ContentFile file, ReadOnlySpan<byte> picture, ref long left)
    {
        if (picture.Length < 24 || !picture[12..16].SequenceEqual("IHDR"u8))
            throw new InvalidDataException($"'{file.Path}' in it is no picture");
        uint width = BinaryPrimitives.ReadUInt32BigEndian(picture[16..]), height = BinaryPrimitives.ReadUInt32BigEndian(picture[20..]);
        if (width > Texture.MostPixels || height > Texture.MostPixels)
            throw new InvalidDataException($"'{file.Path}' in it is larger than {Texture.MostPixels} pixels a side");
        left -= (long)width * height;
        if (left < 0) throw new InvalidDataException("its pictures are too large together");
    }
}
