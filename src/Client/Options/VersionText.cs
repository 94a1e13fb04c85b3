/*
 * Writes the version and environment into its label once, at the start; without a Main instance
 * the environment reads CONTENT.
 */
using Everglow.Engine.Text;

namespace Everglow.Options;

/// <summary>Shows the version of the game.</summary>
public sealed class VersionText : Component
{
    [Required] public TextLabel versionTextBox = null!;

    protected override void OnStart() =>
        versionTextBox.Text = $"Version {Main.Version} {Main.Instance?.Environment ?? BuildEnvironment.CONTENT}";
}
