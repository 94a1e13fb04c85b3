namespace Everglow.PracticeServer;

/// <summary>The access levels of accounts, named as in the client. Each may also do what needs a lower one.</summary>
static class Access
{
    public const int Everyone = 0;
    /// <summary>The general level of staff.</summary>
    public const int Staff = 30;
    /// <summary>Tries things before others get them.</summary>
    public const int Tester = 40;
    /// <summary>Edits what stands in maps.</summary>
    public const int Editor = 60;
    /// <summary>May use everything, also what is not finished.</summary>
    public const int Developer = 100;
}
