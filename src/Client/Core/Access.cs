namespace Everglow.Core;

/// <summary>The access levels of accounts. Each may also do what needs a lower one.</summary>
public static class Access
{
    public const int Everyone = 0;
    /// <summary>Sees how likely drops are, and answers in dialogs that are meant for staff.</summary>
    public const int Insider = 20;
    /// <summary>Changes looks and titles anywhere.</summary>
    public const int Vip = 22;
    /// <summary>The general level of staff: developer mode, any shop and cell.</summary>
    public const int Staff = 30;
    /// <summary>Tries quests, cutscenes and windows before others get them.</summary>
    public const int Tester = 40;
    /// <summary>Has the buttons for staff, the bank anywhere, and time at any speed.</summary>
    public const int Senior = 50;
    /// <summary>Edits what stands in maps.</summary>
    public const int Editor = 60;
    /// <summary>May use everything, also what is not finished.</summary>
    public const int Developer = 100;
}
