using Everglow.Engine.Resources;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Ui;

/// <summary>Lets only one of its toggles be on.</summary>
[ForArchives]
public sealed class ToggleGroup : Component
{
    /// <summary>Whether the active toggle may be switched off.</summary>
    public bool AllowNone { get; set; }

    internal List<Toggle> Members { get; } = [];

    internal bool IsOnly(Toggle one) => !Members.Exists(other => other != one && other.IsOn);

    internal void TurnOthersOff(Toggle one, bool tells)
    {
        for (int i = Members.Count - 1; i >= 0; i--)
            if (i < Members.Count && Members[i] != one && Members[i].IsOn)
            {
                if (tells) Members[i].IsOn = false;
                else Members[i].SetSilently(false);
            }
    }
}
