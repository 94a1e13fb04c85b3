using Everglow.Engine.Ui;
using Everglow.Story;

namespace Everglow.Films;

/// <summary>The windows at the side, of which one is shown: properties, music, sounds, answers, and the lines of the page.</summary>
public sealed class PropertyWindows : Component
{
    static readonly Color pinned = Color.Parse("#00FF00");

    [Required] public BoxWindow box = null!;
    [Required] public ActorWindow actor = null!;
    [Required] public CameraWindow camera = null!;
    [Required] public SoundsWindow sounds = null!;
    [Required] public SoundWindow sound = null!;
    [Required] public SceneObject answers = null!, commands = null!;
    /// <summary>What belongs to the shown window: its number, the pin and the cross, and the buttons below it.</summary>
    [Required] public SceneObject head = null!, keys = null!;
    [Required] public SceneObject button_Keyframe = null!, button_RemoveKey = null!;
    [Required] public SceneObject button_KeyframeAnim = null!, button_RemoveKeyAnim = null!;
    [Required] public SceneObject propertyCopy = null!, propertyPaste = null!;
    [Required] public TextInput number = null!;
    [Required] public SceneObject button_pin = null!;
    [Required] public SceneObject musicHighlight = null!, soundsHighlight = null!;
    /// <summary>What opens windows that have nothing to show on the first page.</summary>
    public List<Button> ofPages = [];

    bool pinWindow;
    /// <summary>What was last recorded with the button, and on which page. There the same button takes it off again.</summary>
    (IStaged? Thing, int Page) recorded;

    static Dialogger_EditorManager Editor => Dialogger_EditorManager.Instance!;

    SceneObject[] All => field ??= [box.Object, actor.Object, camera.Object, sounds.Object, sound.Object, answers, commands];

    /// <summary>The thing whose properties are shown, or null.</summary>
    IStaged? Thing => windowShown?.Get<StagedWindow>()?.Thing;
    SceneObject? windowShown => Array.Find(All, static window => window.IsActive);

    protected override void OnEnabled()
    {
        Hear(Editor.selectionList.Changed, ShowThing);
        Hear(Editor.Refreshed, RefreshPropertiesWindow);
        Hear(Editor.Edited, _ => RefreshPropertyCopy());
        ShowOnly(null);
        RefreshPropertiesWindow();
    }

    /// <summary>The first page has only its lines to show.</summary>
    void RefreshPropertiesWindow()
    {
        foreach (var button in ofPages) button.Interactable = !Editor.IsSetup;
        if (Editor.IsSetup && windowShown != commands) Open(commands);
        else RefreshPropertyCopy();
    }

    void ShowThing(IStaged? thing)
    {
        if (pinWindow && Thing != null) return;
        switch (thing)
        {
            case CutsceneActor it: OpenObjectWindow(it); break;
            case Dialogger_BoxController it: OpenBoxWindow(it); break;
            case not null: OpenCameraWindow(thing); break;
            case null when Thing != null: ShowOnly(null); break;
        }
    }

    void OpenObjectWindow(CutsceneActor it) => Open(actor, it);
    void OpenBoxWindow(Dialogger_BoxController it) => Open(box, it);
    void OpenCameraWindow(IStaged it) => Open(camera, it);

    void Open(StagedWindow window, IStaged thing)
    {
        recorded = default;
        window.Show(thing);
        ShowOnly(window.Object);
    }

    void ShowOnly(SceneObject? window)
    {
        Dialogger_RightClickManager.ClearRightClicks();
        foreach (var it in All) it.IsActive = it == window;
        head.IsActive = window != null;
        musicHighlight.IsActive = soundsHighlight.IsActive = false;
        RefreshPropertyCopy();
    }

    void RefreshPropertyCopy()
    {
        var thing = Thing;
        keys.IsActive = thing != null && !Editor.IsSetup;
        number.SetSilently(thing is null or { Line.Command: "Camera" } ? "" : thing.Line.GetString(0));
        button_pin.IsActive = thing != null;
        button_pin.Find("Sign")!.Get<Image>()!.Color = pinWindow ? pinned : Color.White;
        if (thing == null) return;
        // The auto key records everybody, so the first press would take off what nobody has put there.
        bool isKeyed = Editor.IsKeyed(thing) && (thing is Dialogger_BoxController || recorded == (thing, Editor.pageNum));
        bool isAnimated = thing is CutsceneActor it && Editor.isActorAnimated(it.ID);
        (button_Keyframe.IsActive, button_RemoveKey.IsActive) = (!isKeyed, isKeyed);
        button_KeyframeAnim.IsActive = !isAnimated && thing is CutsceneActor actor && Dialogger_EditorManager.AnimationOf(actor) != null;
        button_RemoveKeyAnim.IsActive = isAnimated;
        propertyPaste.IsActive = Editor.CanPaste(thing);
    }

    [Bindable] public void ClickedOnCamera() => Editor.Select(Editor.player.cam);
    [Bindable] public void OpenMusicWindow() => ShowList(true);
    [Bindable] public void OpenSFXWindow() => ShowList(false);

    void ShowList(bool isMusic)
    {
        Open(sounds.Object);
        sounds.Show(isMusic);
        (musicHighlight.IsActive, soundsHighlight.IsActive) = (isMusic, !isMusic);
    }

    public void OpenSoundWindow(string line)
    {
        Open(sound.Object);
        sound.Show(line);
    }

    [Bindable] public void OpenButtonWindow() => Open(answers);
    [Bindable] public void OpenFrameWindow() => Open(commands);

    /// <summary>Opens a window that shows nothing of the stage.</summary>
    void Open(SceneObject window)
    {
        pinWindow = false;
        Editor.selectionList.Clear();
        ShowOnly(window);
    }

    [Bindable]
    public void CloseAllWindows()
    {
        pinWindow = false;
        Editor.selectionList.Clear();
        ShowOnly(null);
    }

    /// <summary>Lets the window stay on its thing while others are selected.</summary>
    [Bindable]
    public void TogglePinWindow()
    {
        pinWindow = !pinWindow;
        if (!pinWindow) ShowThing(Editor.selectionList.Main);
        RefreshPropertyCopy();
    }

    [Bindable]
    public void Button_AddKeyframe()
    {
        recorded = (Thing, Editor.pageNum);
        Editor.Keyframe_Object(Thing!);
    }

    [Bindable] public void Button_RemoveKeyframe() => Editor.UnKeyframe_Object(Thing!);
    [Bindable] public void Button_AddAnimKeyframe() => Editor.Keyframe_Actor((CutsceneActor)Thing!);
    [Bindable] public void Button_RemoveAnimKeyframe() => Editor.UnKeyframe_Actor((CutsceneActor)Thing!);

    [Bindable]
    public void Button_PropertyCopy()
    {
        Editor.Copy(Thing!);
        RefreshPropertyCopy();
    }

    [Bindable] public void Button_PropertyPaste() => Editor.Paste(Thing!);
}
