namespace Everglow.Story;

/// <summary>Plays the films of the story.</summary>
public static class Cutscenes
{
    /// <summary>Raised with a film that is over, also when it could not begin.</summary>
    public static Signal<int> Ended { get; } = new();

    public static void Play(int id) => Ended.Raise(id);
}
