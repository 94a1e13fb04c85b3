using Everglow.Editing;
using Everglow.Engine.Input;
using Everglow.Story;

namespace Everglow.Films;

// What is selected on the stage.
public sealed partial class Dialogger_EditorManager
{
    /// <summary>Actors can be selected together; a text box and the camera stand alone.</summary>
    public Selection<IStaged> selectionList { get; } = new();

    /// <summary>The actor whom the bar on the stage would move, or null.</summary>
    public CutsceneActor? transformActor { get; internal set; }

    /// <summary>Selects what was clicked. With Ctrl held, other actors stay selected.</summary>
    public void UserClickedOnActor(IStaged thing) => Select(thing, Devices.Keyboard.Modifiers.HasFlag(Modifiers.Ctrl));

    /// <param name="additive">Whether other actors stay selected.</param>
    public void Select(IStaged thing, bool additive = false) =>
        selectionList.Select(thing, additive && thing is CutsceneActor && selectionList.Main is CutsceneActor);

    /// <summary>Selects the same things on a new stage, as soon as they stand there.</summary>
    void SelectAgain()
    {
        if (player.IsAssetLoadInProgress || selectionList.Things.All(static thing => ((Component)thing).IsAlive())) return;
        var former = selectionList.Things.Select(Present).OfType<IStaged>().ToList();
        using var batch = selectionList.Together();
        selectionList.Clear();
        foreach (var thing in former) Select(thing, true);
    }

    /// <summary>The thing as it stands on the present stage, or null if it does not.</summary>
    public IStaged? Present(IStaged thing) => thing switch
    {
        CutsceneActor actor => player.GetActorFromID(actor.ID),
        Dialogger_BoxController box => player.GetBoxFromID(box.ID),
        _ => player.cam,
    };
}
