using Everglow.Engine.Text;

namespace Everglow.Options;

/// <summary>Says which version of the game this is.</summary>
public sealed class VersionText : Component
{
    [Required] public TextLabel versionTextBox = null!;

    protected override void OnStart() => versionTextBox.Text = $"Version {Main.Version} {Main.Instance?.Environment ?? BuildEnvironment.CONTENT}";
}
