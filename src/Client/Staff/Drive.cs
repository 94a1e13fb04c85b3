using System.Diagnostics;
using System.Numerics;
using System.Text.RegularExpressions;
using Everglow.Engine.Input;
using Everglow.Engine.Platform;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Hud;
using Everglow.Items;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Staff;

/// <summary>Plays a script with simulated input devices, as a player would, and exits with 0 only if every step succeeded.</summary>
public sealed partial class Drive
{
    const float Patience = 30, LongestFight = 300, NearBy = 60;

    readonly Host host;
    readonly string file;
    readonly List<string> faults = [], sent = [];
    readonly List<TextLabel> labels = [];
    readonly List<UiHit> hits = [];
    readonly Dictionary<string, OtherPlayer> others = [];
    readonly Queue<string> told = [];
    readonly List<byte[]> film = [];
    readonly bool isByHand;
    readonly Dictionary<string, Footprints> watched = [];
    int filmLength, filmStep, filmed;
    bool isWatched = true, isFighting;
    string filmName = "";

    public Drive(Host host, StartOptions options)
    {
        (this.host, file) = (host, options.Drive!);
        Wire.IsStrict = options.Server == null;
        isByHand = IsPipe(file);
        isWatched = !isByHand && file != "-";
        Log.Written.Add(line =>
        {
            if (line.Level != LogLevel.Error) return;
            lock (faults) faults.Add(line.Text);
        });
        Tellum.RawRequestSent.Add(sent.Add);
    }

    sealed class StepFailed(string text) : Exception(text);

    static bool IsPipe(string file)
    {
        if (file == "-" || !File.Exists(file) || new FileInfo(file).Length > 0) return false;
        // Opened for reading only, it would wait for a writer.
        using var stream = new FileStream(file, FileMode.Open, FileAccess.ReadWrite);
        return !stream.CanSeek;
    }

    public int Run()
    {
        int number = 0;
        foreach (string written in file == "-" ? Told() : File.ReadLines(file).Append("film"))
        {
            number++;
            string line = Comment().Replace(written, "$1").Trim();
            if (line == "") continue;
            try
            {
                Play(line);
                if (isByHand) Console.WriteLine(OtherPlayer.Done);
            }
            catch (Exception error) when (error is StepFailed or FormatException or ArgumentException or IOException)
            {
                if (isByHand && !host.IsQuitting)
                {
                    Console.WriteLine(OtherPlayer.Failed + error.Message);
                    continue;
                }
                Console.Error.WriteLine($"{file}({number}): {line}: {error.Message}\n"
                    + $"The player sees: {string.Join(" | ", Seen())}\nThe server was told last: {string.Join(" ", sent.TakeLast(8))}");
                File.WriteAllBytes(file == "-" ? "failed-other.png" : "failed.png", Screen.Capture());
                if (file != "-") return 1;
                Console.WriteLine(OtherPlayer.Failed + error.Message);
            }
        }
        bool isWell = true;
        foreach (var (name, other) in others)
        {
            if (other.End()) continue;
            Console.Error.WriteLine($"{file}: {name}'s game has ended with an error");
            isWell = false;
        }
        host.Quit();
        return isWell ? 0 : 1;
    }

    /// <summary>Steps that the game of another player sends one by one, while this game goes on.</summary>
    IEnumerable<string> Told()
    {
        while (true)
        {
            while (told.Count == 0 && !host.IsQuitting) Frame();
            if (!told.TryDequeue(out string? line)) yield break;
            yield return line;
            Console.WriteLine(OtherPlayer.Done);
        }
    }

    /// <summary>Waits until the other game starts a frame; false when there are no more steps.</summary>
    bool AwaitTick()
    {
        while (Console.In.ReadLine() is { } line)
        {
            if (line == OtherPlayer.Tick) return true;
            told.Enqueue(line);
        }
        return false;
    }

    [GeneratedRegex("""^((?:[^"#]|"[^"]*"|#(?!\s|$))*)#.*$""")] private static partial Regex Comment();
    [GeneratedRegex("""
        "([^"]*)"|\S+
        """)] private static partial Regex Words();
    [GeneratedRegex("<[^<>]*>")] private static partial Regex Tags();

    void Frame(int count = 1)
    {
        for (; count > 0; count--)
        {
            if (host.IsQuitting) throw new StepFailed("the game has ended");
            if (file == "-" && !AwaitTick())
            {
                host.Quit();
                return;
            }
            long start = Stopwatch.GetTimestamp();
            foreach (var other in others.Values) other.BeginFrame();
            Screen.IsWatched = isWatched || filmLength > 0;
            try
            {
                host.RunFrame();
                Film();
                foreach (var walk in watched.Values) walk.Look(host.Clock.Delta);
                foreach (var other in others.Values) other.EndFrame();
            }
            // The first game waits for it, and hears of a failed step only afterwards.
            finally { if (file == "-") Console.WriteLine(OtherPlayer.Tick); }
            // Messages and files arrive in real time, so the game runs at most at twice its speed; a fight needs no files.
            var left = TimeSpan.FromSeconds(isFighting ? 1 / 480.0 : 1 / 120.0) - Stopwatch.GetElapsedTime(start);
            if (left > TimeSpan.Zero) Thread.Sleep(left);
        }
    }

    /// <summary>Takes a screenshot every few frames for the strip that a script has asked for.</summary>
    void Film()
    {
        if (filmLength == 0 || filmed++ % filmStep != 0) return;
        film.Add(Screen.ReadPixels());
        if (film.Count < filmLength) return;
        filmLength = 0;
        try { Gallery.SideBySide(film, Screen.Width, filmName); }
        finally { film.Clear(); }
    }

    static float Number(string text) =>
        float.TryParse(text, out float number) ? number : throw new FormatException($"'{text}' is no number");

    void Play(string line) =>
        Play(Words().Matches(line).Select(match => match.Groups[1].Success ? match.Groups[1].Value : match.Value).ToList(), line);

    void Play(List<string> words, string line)
    {
        switch (words[0])
        {
            case ['@', .. var name]: Other(name).Play(line[(name.Length + 1)..], () => Frame()); break;
            case "enter": Enter(words[1]); break;
            case "wait": Wait(words[1..]); break;
            case "expect": Expect(words[1..]); break;
            // A message to send has quotes of its own.
            case "trouble": MakeTrouble(line[(line.IndexOf('"') + 1)..line.LastIndexOf('"')]); break;
            case "look": Console.WriteLine($"{string.Join("\n", Seen())}\ntold last: {string.Join(" ", sent.TakeLast(8))}"); break;
            case "tree": PrintTree(Scenes.Find(words[1]) ?? throw new StepFailed("is not there"), ""); break;
            case "click" when words.IndexOf("until") is > 0 and var until:
                Again(() => ClickIfThere(words[1..until]), 4, words[(until + 1)..]); break;
            case "click": Click(words[1..], "leftButton", 1, Patience); break;
            case "right": Click(words[2..], "rightButton", 1, Patience); break;
            case "double": Click(words[2..], "leftButton", 2, Patience); break;
            case "move":
                Await(words[2..]);
                MoveTo(Place(words[2..]));
                break;
            case "drag": Drag(words); break;
            case "type":
                FakeDevices.Type(words[1]);
                Frame(2);
                break;
            case "fight": Fight(words[2..]); break;
            case "key" when words.Count > 2: Again(() => Press(Key(words[1]), 0), 4, words[3..]); break;
            case "key": Press(Key(words[1]), 0); break;
            case "hold": Press(Key(words[1]), Number(words[2])); break;
            case "pad" when words[1] == "stick":
                FakeDevices.Stick(true, new(Number(words[2]), Number(words[3])));
                if (words[4] == "until") Wait(words[5..]);
                else Pass(Number(words[4]));
                FakeDevices.Stick(true, default);
                Frame(2);
                break;
            case "pad" when words[1] == "point": Point(words[3..]); break;
            case "pad" when words[1] is "down" or "up":
                if (words[1] == "down") FakeDevices.Press("<Gamepad>/" + words[2]);
                else FakeDevices.Release("<Gamepad>/" + words[2]);
                Frame(2);
                break;
            case "pad": Press("<Gamepad>/" + words[1], 0); break;
            case "travel":
                // A map also loads again without a journey, after staff have changed it.
                bool hasLeft = false;
                Action<ResponseAreaJoin> leave = _ => hasLeft = true;
                Area.MoveToArea.Add(leave);
                Tellum.Instance?.sendRequest(new RequestMoveToArea(Entity.mainPlayer!.Name, words[1], "", "Enter", "Spawn"));
                Wait(() => hasLeft, Patience);
                Area.MoveToArea.Remove(leave);
                Wait(["no", "loader"]);
                break;
            case "wear": Tellum.Instance?.sendRequest(new RequestEquipItem((int)Number(words[1]))); break;
            case "scroll":
                FakeDevices.Scroll(Number(words[1]));
                Frame(2);
                break;
            case "shot":
                (bool wasWatched, isWatched) = (isWatched, true);
                Frame(2);
                isWatched = wasWatched;
                File.WriteAllBytes(words[1], Screen.Capture());
                break;
            case "film" when words.Count == 1:
                foreach (var other in others.Values) other.Play(line, () => Frame());
                while (filmLength > 0) Frame();
                break;
            case "film": (filmName, filmLength, filmStep, filmed) = (words[1], (int)Number(words[2]), (int)Number(words[3]), 0); break;
            case "watch": watched[words[1]] = new(words[1]); break;
            case "ask": Ask(words[1]); break;
            case "end" when line == "end by force": Process.GetCurrentProcess().Kill(); break;
            case "winscale":
                HUDCanvas.instance?.ChangeWinScale(Number(words[1]));
                Frame(3);
                break;
            case "hudscale":
                HUDCanvas.instance?.ChangeHUDScale(Number(words[1]));
                Frame(3);
                break;
            case "size": Screen.Request((int)Number(words[1]), (int)Number(words[2])); Frame(3); break;
            default: throw new FormatException($"there is no step '{words[0]}'");
        }
    }

    /// <summary>Signs in by the login screen and enters the world.</summary>
    void Enter(string name)
    {
        foreach (string step in (string[])["wait text 'Welcome'", "key Tab", $"type '{name}'", "key Tab",
            "type 'lantern'", "key Enter",
            "wait text 'Your hero'", "click text 'Play'", "wait object MiniMenu", "wait object FootprintRing", "wait no loader"])
            try { Play(step.Replace('\'', '"')); }
            catch (StepFailed error) { throw new StepFailed($"{step}: {error.Message}"); }
    }

    OtherPlayer Other(string name) => others.TryGetValue(name, out var other) ? other : others[name] = new OtherPlayer(name);

    void Pass(float seconds)
    {
        for (double end = Time + seconds; Time < end;) Frame();
    }

    /// <summary>Seconds of game time, which take longer on a busy machine.</summary>
    double Time => host.Clock.ExactUnscaled;

    void Wait(List<string> what)
    {
        float patience = Patience;
        if (float.TryParse(what[0], out float number))
        {
            if (what.Count == 1)
            {
                Pass(number);
                return;
            }
            patience = number;
            what = what[1..];
        }
        Wait(() => Holds(what), patience);
    }

    void Wait(Func<bool> isTrue, float patience)
    {
        for (double end = Time + patience; !isTrue(); Frame())
            if (Time > end) throw new StepFailed($"waited {patience} seconds in vain");
    }

    /// <summary>Makes the practice server simulate a fault; see its README.</summary>
    void MakeTrouble(string what)
    {
        var request = Http.PostForm($"{Main.BaseURL}practice/trouble?{what.Replace("#", "%23")}", []);
        while (!request.IsCompleted) Frame();
        if (request.Result.Outcome != HttpOutcome.Ok) throw new StepFailed("there is no practice server");
    }

    /// <summary>Asks the player a question; the answer is shown as a notice.</summary>
    void Ask(string question)
    {
        host.Post(() => UIConfirmation.Ask("Question", question, "Yes", static () => UINotify.Show("The answer was yes"), "No",
            static () => UINotify.Show("The answer was no")));
        Frame(2);
    }

    void Expect(List<string> what)
    {
        if (what is ["log", "clean"])
            lock (faults)
            {
                if (faults.Count > 0) throw new StepFailed($"the log has errors, the first: {faults[0]}");
                return;
            }
        if (what is ["log", var text])
            lock (faults)
            {
                if (faults.RemoveAll(fault => fault.Contains(text, StringComparison.OrdinalIgnoreCase)) == 0)
                    throw new StepFailed("the log has no such error");
                return;
            }
        if (what is ["walk", var walker])
        {
            if (!watched.Remove(walker, out var walk)) throw new FormatException($"nobody has watched {walker}");
            if (walk.Fault is { } fault) throw new StepFailed($"{walker} {fault}");
            return;
        }
        if (!Holds(what)) throw new StepFailed(what[0] == "no" ? "is there" : "is not there");
    }

    /// <summary>Waits until a place is there, as a player would: answers and pictures take longer on a busy machine.</summary>
    void Await(List<string> what, float patience = Patience)
    {
        for (double end = Time + patience; ; Frame())
            try
            {
                Place(what);
                return;
            }
            catch (StepFailed) when (Time < end && !host.IsQuitting) { }
    }

    /// <summary>Moves the controller's pointer there with the right stick.</summary>
    void Point(List<string> what)
    {
        Await(what);
        for (double end = Time + Patience; ; Frame())
        {
            if (Time > end) throw new StepFailed("the pointer does not get there");
            var at = Scenes.Find("GamepadCursor/Cursor") is { IsActive: true } cursor ? cursor.Transform.WorldPosition
                : new(Screen.Size / 2 + Vector2.One, 0);
            var way = Place(what) - new Vector2(at.X, at.Y);
            if (way.Length() >= 4) FakeDevices.Stick(false, Vector2.Normalize(way) * Math.Clamp(0.2f + way.Length() / 300, 0.25f, 1));
            else if (IsCovered(what)) FakeDevices.Stick(false, default);
            else break;
        }
        FakeDevices.Stick(false, default);
        Frame(2);
    }

    void MoveTo(Vector2 at)
    {
        FakeDevices.Move(at);
        Frame(2);
    }

    void Click(List<string> what, string button, int times, float patience)
    {
        Await(what, patience);
        MoveTo(Place(what));
        MoveTo(Place(what));                       // its layout may have changed during the last move
        // Waits until nothing covers the target, as a player would.
        for (double end = Time + Patience; IsCovered(what); MoveTo(Place(what)))
            if (Time > end) throw new StepFailed("something lies over it");
        for (; times > 0; times--)
        {
            FakeDevices.Press("<Mouse>/" + button);
            Frame();
            FakeDevices.Release("<Mouse>/" + button);
            Frame();
        }
        Frame(2);
    }

    /// <summary>What has been clicked may disappear before the result is there.</summary>
    void ClickIfThere(List<string> what)
    {
        try { Click(what, "leftButton", 1, 0); }
        catch (StepFailed) when (!host.IsQuitting) { }
    }

    bool IsCovered(List<string> what)
    {
        if (what[0] is not ("text" or "object"))
        {
            UiEvents.HitTest(Place(what), hits);
            return hits.Count > 0 && hits[0].Object.GetAbove<UILoader>() is { resetButton.IsActive: false };
        }
        var wanted = (what[0] == "text" ? Find(what[1])?.Transform : Scenes.Find(what[1])?.Transform) as UiRect;
        if (wanted == null) return what[0] == "text";
        UiEvents.HitTest(Place(what), hits);
        if (hits.Count == 0) return true;
        var control = hits[0].Object.GetAbove<Control>();
        bool isPartOfIt = hits[0].Object.Transform.IsBelow(wanted) || wanted.IsBelow(hits[0].Object.Transform)
            || control != null && control == wanted.Object.GetAbove<Control>();
        // A question may enable its buttons only after a while.
        return !isPartOfIt || control is { Interactable: true, IsUsable: false };
    }

    void Drag(List<string> words)
    {
        int to = words.IndexOf("to"), until = words.IndexOf("until");
        Await(words[1..to]);
        var (from, end) = (Place(words[1..to]), Place(words[(to + 1)..(until < 0 ? words.Count : until)]));
        MoveTo(from);
        FakeDevices.Press("<Mouse>/leftButton");
        Frame();
        try
        {
            for (int i = 1; i <= 10; i++) MoveTo(Vector2.Lerp(from, end, i / 10f));
            if (until > 0) Wait(words[(until + 1)..]);
        }
        finally { FakeDevices.Release("<Mouse>/leftButton"); }
        Frame(2);
    }

    static string Key(string name) => name.ToLowerInvariant() switch
    {
        "left" => "leftArrow", "right" => "rightArrow", "up" => "upArrow", "down" => "downArrow",
        _ => char.ToLowerInvariant(name[0]) + name[1..],
    };

    /// <summary>Does something every few seconds, as a player does whose enemy has walked off.</summary>
    void Again(Action doIt, float seconds, List<string> what)
    {
        for (double end = Time + 2 * Patience, next = 0; !Holds(what); Frame())
        {
            if (Time > end) throw new StepFailed("it was pressed in vain");
            if (Time < next) continue;
            doIt();
            next = Time + seconds;
        }
    }

    /// <summary>Fights one enemy after the other with all skills, as a player does.</summary>
    void Fight(List<string> what)
    {
        int turn = 0;
        isFighting = true;
        try
        {
            for (double end = Time + LongestFight, next = 0; !Holds(what); Frame())
            {
                if (Time > end) throw new StepFailed("the fight does not end");
                if (Time < next) continue;
                Press(Entity.mainPlayer is { target: null } ? "tab" : Key((1 + turn++ % 4).ToString()), 0);
                next = Time + 0.5;
            }
        }
        finally { isFighting = false; }
    }

    void Press(string path, float seconds)
    {
        string[] keys = path.Split('+');
        foreach (string key in keys) FakeDevices.Press(key);
        Frame();
        if (seconds > 0) Pass(seconds);
        foreach (string key in keys.Reverse()) FakeDevices.Release(key);
        Frame(2);
    }
}
