using System.IO.Compression;

namespace Everglow.Engine.Resources;

/// <summary>A picture in a downloaded archive on the disk, which is unpacked again whenever somebody reads it.</summary>
sealed class PackedPicture(ZipArchiveEntry entry, UnpackedFile first)
{
    UnpackedFile? unpacked = first;

    /// <summary>Frees its memory. From now on it is read from the archive, which therefore must stay open.</summary>
    public void Rest()
    {
        unpacked?.Dispose();
        unpacked = null;
    }

    /// <summary>Opens it on any thread; throws a <see cref="FormatException"/> if the archive was damaged meanwhile.</summary>
    public Stream Open()
    {
        if (unpacked != null) return unpacked.Open();
        try
        {
            lock (entry.Archive) return ArchiveReader.Unpack(entry).OpenOnce();
        }
        catch (InvalidDataException error) { throw new FormatException($"The picture cannot be read again: {error.Message}."); }
    }
}
