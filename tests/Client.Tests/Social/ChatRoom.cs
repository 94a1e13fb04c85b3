using Everglow.Core;
using Everglow.Engine.Core;
using Everglow.Engine.Input;
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Social;
using Newtonsoft.Json.Linq;

namespace Everglow.Client.Tests.Social;

/// <summary>A player with a chat, and no server.</summary>
sealed class ChatRoom : IDisposable
{
    readonly Host host = new(HostOptions.Headless);
    readonly List<string> told = [];

    public ChatRoom(int access = 0)
    {
        Log.ToConsole = false;
        string content = Library.MountGame()!;
        new SceneObject("Line").Add<Tellum>();
        new SceneObject("Emotes").Add<EmoteManager>().emotes = [new() { slashCommand = "/jump", animationState = "Em_Jump" },
            new() { slashCommand = "/dance", animationState = "Em_Dance" }];
        Player.createMainPlayer(new() { uid = 7, Name = "rowan", intAccessLevel = access, intLevel = 3, intState = 1, intHPMax = 10,
            intHP = 10 });
        Entity.myPlayerData = new() { Info = new() { Age = 30 } };
        if (access > 0)
            ChatCommandCatalog.AddServerCommands(JObject.Parse(File.ReadAllText(Path.Combine(content, "Practice/chat.json")))["commands"]!
                .ToObject<List<ServerCommandData>>()!);
        var canvas = new SceneObject("Canvas");
        canvas.Add<UiRect>().SizeDelta = new(1280, 720);
        canvas.Add<Canvas>().Mode = CanvasMode.World;
        Library.Load<Template>("UI/UIChat")!.Instantiate(canvas.Transform);
        Frames(3);
        Tellum.RawRequestSent.Add(request => told.Add(Read(JObject.Parse(request))));
        ResponseChat.ChatUpdate.Add(line => told.Add($"{line.channel}: {line.msg}"));
        Log.Written.Add(Forbid);
    }

    /// <summary>A text that must never be logged.</summary>
    public string? Secret { get; set; }

    void Forbid(LogLine line)
    {
        if (Secret != null && line.Text.Contains(Secret)) told.Add("the log: " + line.Text);
    }

    static string Read(JObject request) => $"{request["Cmd"]} [{string.Join(",", request["Params"] ?? new JArray())}]";

    public TextInput Field => UIChat.Instance!.inputText;
    public string Prompt => Field.Transform.Object.Find("ChannelPrompt")!.Get<Everglow.Engine.Text.TextLabel>()!.Text;

    /// <summary>All requests and lines since the last call.</summary>
    public string Told()
    {
        string all = string.Join("; ", told);
        told.Clear();
        return all;
    }

    public void Frames(int count = 2)
    {
        for (; count > 0; count--) host.RunFrame(0.02f);
    }

    public void Key(string key)
    {
        FakeDevices.Press(key);
        Frames(1);
        FakeDevices.Release(key);
        Frames();
    }

    public void Type(string text)
    {
        FakeDevices.Type(text);
        Frames();
    }

    /// <summary>Types a line letter by letter and sends it.</summary>
    public string Say(string line)
    {
        if (!Field.IsEditing) Key("enter");
        foreach (char letter in line) FakeDevices.Type(letter.ToString());
        Frames();
        Key("enter");
        return Told();
    }

    public void Hear(string text, string from, string channel = "zone", string? to = null, bool isStaff = false)
    {
        new ResponseChat(text, from, channel) { tName = to, isStaff = isStaff }.Execute();
        Frames();
    }

    public void Dispose()
    {
        Log.Written.Remove(Forbid);
        Tellum.RawRequestSent.Clear();
        ResponseChat.ChatUpdate.Clear();
    }
}
