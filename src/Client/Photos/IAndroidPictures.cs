namespace Everglow.Photos;

/// <summary>What the system of an Android phone does with pictures. All but what asks the player may be called on any thread.</summary>
public interface IAndroidPictures
{
    int ApiLevel { get; }
    /// <summary>Whether the game says that it wants to write to the phone's shared storage, and whether the player lets it.</summary>
    bool DeclaresStorage { get; }
    bool MayStore { get; }
    void AskToStore(Action answered);

    /// <summary>The shared folder of pictures, where older systems keep the gallery's files; null without one.</summary>
    string? PublicFolder { get; }
    /// <summary>Tells the gallery of a file in that folder.</summary>
    /// <returns>Its address in the gallery, or null.</returns>
    string? Register(string file);

    /// <summary>Makes room for a picture in the gallery, where it is not seen before it is published.</summary>
    /// <returns>Its address, or null if the gallery refuses it.</returns>
    string? Insert(string name, string folder);
    void Write(string address, byte[] png);
    void Publish(string address);
    void Delete(string address);

    /// <summary>Whether any app can receive a picture.</summary>
    bool HasShareTarget { get; }
    /// <summary>Lets the player choose an app for a picture of the gallery.</summary>
    void Share(string address, string title);
}
