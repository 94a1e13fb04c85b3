using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Engine.Ui;
using Everglow.Figures;
using Everglow.Ui;

namespace Everglow.Story;

/// <summary>A talk of two: a box above and one below, and the speakers, who come in from the sides.</summary>
[ForArchives]
public sealed class UI_Dialogue_Controller : Component
{
    const int BehindBoxes = 9999;
    const float Size = 190, Pace = 10;

    sealed record Speaker(int Id, bool IsRight, UIMovementTransform Mover, NPCLoader Loader);

    [Required] public TalkBox top = null!, bottom = null!;
    /// <summary>Their positions are those of the speakers: 0 is off the screen, 1 on it.</summary>
    [Required] public UIMovementTransform left = null!, right = null!;
    [Required] public Button PrevButton = null!, NextButton = null!;

    readonly List<Speaker> speakers = [];

    public bool IsEveryoneLoaded => speakers.TrueForAll(static one => one.Loader.isDone);
    [CodeOnly] public bool HasFailed { get; private set; }

    /// <summary>Nobody speaks yet.</summary>
    protected override void OnStart()
    {
        foreach (var box in (TalkBox[])[top, bottom])
        {
            if (box.Object.Get<UIMovementTransform>() is not { } mover) continue;
            box.Transform.WorldPosition = mover.multiPositions[0].WorldPosition;
            mover.MakeMoveIndex(0);
        }
    }

    public void setMobAssets(CellData data)
    {
        foreach (int id in data.leftAvatarIDs ?? []) Add(id, false);
        foreach (int id in data.rightAvatarIDs ?? []) Add(id, true);
    }

    void Add(int id, bool isRight)
    {
        var row = isRight ? right : left;
        var place = new SceneObject(isRight ? "RightMobContainer" : "LeftMobContainer", row.Transform.Parent);
        place.Add<UiRect>();
        place.Transform.WorldPosition = row.multiPositions[0].WorldPosition;
        place.Transform.Scale = new(isRight ? -Size : Size, Size, 1);
        var mover = place.Add<UIMovementTransform>();
        (mover.multiPositions, mover.multipos, mover.moveSpeed) = (row.multiPositions, true, Pace);
        var loader = new NPCLoader();
        loader.OnAssetLoaded += figure => Place(figure, place);
        loader.LoadFailed += why =>
        {
            Log.Warning($"speaker {id} of a talk does not come: {why}");
            HasFailed = true;
        };
        speakers.Add(new(id, isRight, mover, loader));
        loader.LoadNPCByID(id);
    }

    static void Place(SceneObject? figure, SceneObject place)
    {
        if (figure == null || !place.IsAlive()) return;
        var group = figure.Get<SortingGroup>() ?? figure.Add<SortingGroup>();
        (group.Enabled, group.SortingLayer, group.Order) = (true, "UI", BehindBoxes);
        Util.SetLayerRecursively(figure, Layers.Find("UI"));
        figure.Transform.SetParent(place.Transform, false);
        (figure.Transform.Position, figure.Transform.Scale) = (default, Vector3.One);
        // The face is at the place.
        if (figure.Find("CameraFocus") is { } face)
            figure.Transform.WorldPosition += place.Transform.WorldPosition - face.Transform.WorldPosition;
    }

    public void Show(CellInstance cell, bool hasPrevious)
    {
        PrevButton.Object.IsActive = hasPrevious;
        if (!cell.dontClearTop)
        {
            top.Show(cell.showTop, cell.topText, cell.topName, cell.topSub);
            top.Tint(cell.topBoxColor, cell.topTextColor, cell.topPlateColor);
        }
        if (!cell.dontClearBottom)
        {
            bottom.Show(cell.showBottom, cell.bottomText, cell.bottomName, cell.bottomSub);
            bottom.Tint(cell.bottomBoxColor, cell.bottomTextColor, cell.bottomPlateColor);
        }
        (top.goOn.IsActive, bottom.goOn.IsActive) = (!cell.showBottom, cell.showBottom);
        if (!cell.dontClearLeftAvatar) Bring(cell.leftAvatarID, false);
        if (!cell.dontClearRightAvatar) Bring(cell.rightAvatarID, true);
    }

    void Bring(int id, bool isRight)
    {
        foreach (var one in speakers)
            if (one.IsRight == isRight) one.Mover.MakeMoveIndex(one.Id == id ? 1 : 0);
    }

    protected override void OnDestroyed()
    {
        foreach (var one in speakers) one.Loader.Dispose();
    }
}
