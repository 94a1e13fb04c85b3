namespace Everglow.PracticeServer;

/// <summary>A piece of the world that is there again after the server has ended.</summary>
interface IKept
{
    /// <summary>Its member in the stored state.</summary>
    string Name { get; }

    /// <summary>Its state as it is now. Called on the world's thread, between two requests, every few seconds.</summary>
    /// <remarks>What it returns must not change any more, because another thread writes it to the disk.</remarks>
    JToken Write();

    /// <summary>Takes up a stored state, after the files of the world are read and before anybody signs in.</summary>
    /// <param name="leftOut">Hears in words what does not exist any more and is left out.</param>
    void Read(JToken state, Action<string> leftOut);
}
