using Everglow.Engine.Text;
using Everglow.World;

namespace Everglow.Options;

/// <summary>Says what the present release is called.</summary>
public sealed class NewReleaseText : Component
{
    [Required] public TextLabel MessageText = null!;

    protected override void OnEnabled() => MessageText.Text = Game.ReleaseName;
}
