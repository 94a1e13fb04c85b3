/*
 * Stores pictures as files and uses their paths as addresses. Insert creates the folder and
 * returns the path, Write puts the bytes beside it under a pending name, and Publish moves them to
 * the final one, so the calls must come in this order.
 */
using Everglow.Engine.Platform;
using Everglow.Photos;
using Everglow.Ui;

namespace Everglow.Staff;

/// <summary>Replaces a phone's gallery when the game pretends to run on a phone: a folder beside the player's other files.</summary>
sealed class SimulatedGallery : IAndroidPictures
{
    const string Unseen = ".pending";

    static string Root => Desktop.Files.Folder("Gallery").Path;

    public int ApiLevel => 34;
    public bool DeclaresStorage => false;
    public bool MayStore => true;
    /// <summary>
    /// Answers at once, as MayStore is true from the start.
    /// </summary>
    public void AskToStore(Action answered) => answered();
    public string? PublicFolder => Root;
    public string? Register(string file) => file;

    public string? Insert(string name, string folder) => Path.Combine(Directory.CreateDirectory(Path.Combine(Root, folder)).FullName, name);
    public void Write(string address, byte[] png) => File.WriteAllBytes(address + Unseen, png);
    /// <summary>
    /// The last argument lets a new picture replace one of the same name.
    /// </summary>
    public void Publish(string address) => File.Move(address + Unseen, address, true);
    public void Delete(string address) => File.Delete(address + Unseen);

    public bool HasShareTarget => true;
    public void Share(string address, string title) =>
        UIMessageBox.Show(title, "A phone would now show the apps that can take this picture:\n" + address);
}
