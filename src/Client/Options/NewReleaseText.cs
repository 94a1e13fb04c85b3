using Everglow.Engine.Text;
using Everglow.World;

namespace Everglow.Options;

/// <summary>Shows the name of the present release.</summary>
public sealed class NewReleaseText : Component
{
    [Required] public TextLabel MessageText = null!;

    protected override void OnEnabled() => MessageText.Text = Game.ReleaseName;
}
