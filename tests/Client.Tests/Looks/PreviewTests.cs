using Everglow.Engine.Graphics;
using Everglow.Engine.Scene;
using Everglow.Looks;
using Everglow.Ui;

namespace Everglow.Client.Tests.Looks;

/// <summary>The camera that draws a figure between the map and the UI.</summary>
public sealed class PreviewTests : IDisposable
{
    readonly GameRun game = new();

    public void Dispose() => game.Dispose();

    [Fact]
    public void The_preview_is_drawn_once_just_below_the_UI_while_it_is_enabled()
    {
        game.Until(() => HUDManager.instance?.UICamera != null, "the interface");
        var stack = Camera.Main!.Stack;
        var before = stack.ToList();
        var holder = new SceneObject("Preview") { IsActive = false };
        var display = holder.Add<CharacterPreviewWorldDisplay>();
        display.previewCamera = new SceneObject("Camera", holder.Transform).Add<Camera>();
        holder.IsActive = true;
        display.AttachAsOverlay();
        Assert.Equal([.. before[..^1], display.previewCamera, before[^1]], stack);
        holder.IsActive = false;
        Assert.Equal(before, stack);
        Assert.False(display.previewCamera.Enabled);
    }
}
