using Everglow.Audio;
using Everglow.Engine.Animation;

namespace Everglow.Story;

// Only so that the editor compiles until the stage is there, which replaces this file.
#pragma warning disable CS0649, CA1822
public sealed partial class Dialogger_Manager
{
    public bool editor, respectTimer, respectRedirects, blockSounds, blockMusic, invisoboxGlobal;
    public string redirectBuffer = "";
    public Dialogger_Data dData { get; set; } = new();
    public int pageNumber => Page;
    public bool IsAssetLoadInProgress => false;
    public Signal Loaded { get; } = new();
    public Signal<string> LoadFailed { get; } = new();
    public void Load(Dialogger_Data film) => dData = film;
    public IReadOnlyList<CutsceneActor> actorList => [.. actors.Values];
    public IReadOnlyList<Dialogger_BoxController> boxList => [.. boxes.Values];
    public IReadOnlyList<SFXPlayer> sfxList => sounds;
    public Dialogger_MovementTransform cam => stage;
    public CutsceneView view = null!;
    public CutsceneActor? GetActorFromID(int id) => actors.GetValueOrDefault(id);
    public Dialogger_BoxController? GetBoxFromID(int id) => boxes.GetValueOrDefault(id);
    public void ReadCommand_SpawnBox(int id) => SpawnBox(id);
    public void ReadCommand_Music(string action, int track) => PlayMusic(action, track);
}

public sealed partial class CutsceneActor : IStaged
{
    public int ID;
    public string Name = "", Kind = "", lastAnimName = "", lastAnim2Name = "";
    public Animator? anim, anim2;
    public IEnumerable<string> stateNames => [];
    public IEnumerable<string> stateNames2 => [];
    public Dialogger_Command Line => ActorLine.Usual(ID, false);
    public void Show(Dialogger_Command line, bool atOnce = false) => Place(line);
    public void Play(Dialogger_Command line) => Play(line.GetString(1), line.GetFloat(3));
}

public sealed partial class Dialogger_BoxController : IStaged
{
    public int ID;
    public Dialogger_Command Line => BoxLine.Usual(ID);
    public void Show(Dialogger_Command line, bool atOnce = false) => Show(line);
}

public sealed partial class Dialogger_MovementTransform : IStaged
{
    public Dialogger_Command Line => CameraLine.Usual;
    public void Show(Dialogger_Command line, bool atOnce = false) => MoveCamera(line);
}

public static class ViewToCome
{
    public static System.Numerics.Vector2 ToFilm(this CutsceneView view, System.Numerics.Vector2 pointer) => pointer;
}
