using Everglow.Engine.Ui;

namespace Everglow.Figures;

/// <summary>Shows a living copy of a monster in a window, as large as there is space.</summary>
public sealed class UIDisplayMonster : Component
{
    [Required] public RawImage image = null!;
    /// <summary>The share of the height, or of the width, that the monster takes.</summary>
    public float fillView = 0.85f;

    ModelStage? stage;
    NPCLoader? loader;

    /// <summary>Loads a monster by its number, in place of the last one.</summary>
    public void Show(int monsterID)
    {
        Clear();
        if (monsterID < 1) return;
        loader = new();
        loader.OnAssetLoaded += OnCloneLoaded;
        loader.LoadNPCByID(monsterID);
    }

    void OnCloneLoaded(SceneObject? asset)
    {
        if (asset == null) return;
        stage ??= new(image, 5);
        stage.ShowFigure(asset, fillView);
    }

    public void Clear()
    {
        loader?.Dispose();
        loader?.Monster?.Dispose();
        loader = null;
        stage?.Clear();
    }

    protected override void OnUpdate() => stage?.FitPicture();

    protected override void OnDestroyed()
    {
        Clear();
        stage?.Dispose();
    }
}
