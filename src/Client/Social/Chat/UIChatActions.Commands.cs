using Everglow.Audio;
using Everglow.Entities;
using Everglow.Fight;
using Everglow.Figures;
using Everglow.Hud;
using Everglow.Input;
using Everglow.Items;
using Everglow.Settings;
using Everglow.Story;
using Everglow.World;

namespace Everglow.Social;

// What the client does itself on a typed command.
public sealed partial class UIChatActions
{
    const float FastestTime = 100;

    static readonly Dictionary<string, Action<string, string[]>> handlers = new(StringComparer.OrdinalIgnoreCase)
    {
        ["say"] = HandleSay,
        ["whisper"] = HandleWhisper,
        ["r"] = HandleReplyCommand,
        ["party"] = HandlePartyChat,
        ["guild"] = HandleGuildChat,

        ["partyinvite"] = HandlePartyInvite,
        ["partyleave"] = (_, _) => Send(new RequestPartyLeave()),
        ["partykick"] = OnPlayer(name => new RequestParty("pk", name)),
        ["partypromote"] = OnPlayer(name => new RequestParty("pp", name)),
        ["gc"] = (_, words) => Send(new RequestGuildCreate(words)),
        ["gi"] = OnPlayer(name => new RequestGuildInvite(name, "gi")),
        ["fi"] = OnPlayer(name => new RequestFriendInvite(name)),
        ["fd"] = Later("The list of friends"),
        ["ignore"] = HandleIgnore,
        ["unignore"] = HandleUnignore,
        ["ignorelist"] = HandleIgnoreList,
        ["report"] = (cmd, words) =>
        {
            if (Rest(words).Trim() == "") Warn("Usage: /report <player name>");
            else Later("The report window")(cmd, words);
        },
        ["goto"] = (_, words) =>
        {
            if (ExtractTargetName(words) is { Length: > 0 } name && Entity.mainPlayer is { } player && player.canChangeMaps()) Send(new RequestGoToPlayer(name));
        },
        ["summon"] = OnPlayer(name => new RequestSummonInvite(name)),
        ["house"] = (_, words) => Send(new RequestHouse([.. words.Skip(1)])),

        ["join"] = HandleJoin,
        ["cell"] = From(30, HandleCell),
        ["iap"] = Later("The shop"),
        ["screenshot"] = Later("The photo mode"),
        ["logout"] = (_, _) => Game.Instance?.Logout(),
        ["nchar"] = (_, _) => UIWindowManager.instance?.ShowNewCharacterScreen(),
        ["charedit"] = OrRefused(22, Later("The dressing room")),
        ["lang"] = WithValue(word =>
        {
            Game.Lang = word.ToLowerInvariant();
            Notice("Set Game Language to " + Game.Lang);
        }),
        ["cls"] = (_, _) => UIChat.ClearChat(),
        ["setemote"] = HandleSetEmote,
        ["music"] = WithNumber(id =>
        {
            if (AudioManager.IsPlaying(SoundChannel.Music, id)) Warn("Area is already playing this music.");
            else Music.Play(id);
        }),
        ["stopmusic"] = (_, _) => Music.Stop(),

        ["questinfo"] = Later("The list of quests"),
        ["sagainfo"] = Later("The list of quests"),
        ["qabandon"] = WithValue(id => Send(new RequestAbandonQuest(id))),
        ["resetsaga"] = WithValue(id =>
        {
            Notice("Resetting saga: " + id);
            Send(new RequestResetSaga(id));
        }),
        ["qaccept"] = From(40, HandleQAccept),
        ["qreset"] = HandleQReset,
        ["objective"] = From(40, Later("The list of quests")),

        ["die"] = HandleDie,
        ["mondrops"] = HandleMonDrops,
        ["hairshop"] = OrRefused(22, WithValue(id => Send(new RequestLoadHairShop(id)), "Error: hair shop id required")),
        ["getitemsponsors"] = OrRefused(22, WithValue(id => Send(new RequestItemSponsors(Whole(id))), "Error: Item id required")),
        ["getplayertitles"] = OrRefused(22, (_, _) => Send(new RequestGetPlayerTitles())),
        ["saveplayertitle"] = OrRefused(22, (_, words) =>
        {
            if (First(words) == "") Log.Info("Error: Title required");
            else Send(new RequestSavePlayerTitle(Rest(words)));
        }),
        ["level"] = (cmd, words) =>
        {
            if (!PlayerAccessLessThan(40, $"You are level {Entity.mainPlayer?.Level}.")) Forward(cmd, words);
        },
        ["kill"] = (_, _) =>
        {
            if (Entity.mainPlayer?.target is { } target) Send(new RequestKillTarget(target.TargetString));
        },
        ["dialog"] = OrRefused(40, Later("The theatre"),
            "Inner dialog activated! You have a serious talk with yourself in your own mind. But you end up agreeing to disagree with yourself."),
        ["cutscene"] = OrRefused(40, Later("The theatre"), "Cutscenes!? Yes. There should be more cutscenes about you."),

        ["dev"] = From(30, Later("The developers' console")),
        ["devmode"] = From(30, (_, _) => ShowMarkers(!Game.DevMode)),
        ["devon"] = From(30, (_, _) => ShowMarkers(true)),
        ["devoff"] = From(30, (_, _) => ShowMarkers(false)),
        ["togglepads"] = From(40, (_, _) => ShowMarkers(!Game.DevMode)),
        ["noclip"] = From(30, (_, _) => Entity.mainPlayer?.EnableCollider(false)),
        ["clip"] = From(30, (_, _) => Entity.mainPlayer?.EnableCollider(true)),
        ["hitboxes"] = From(100, (_, _) =>
        {
            if (Combat.Instance is not { } driver) return;
            driver.showHitboxes = !driver.showHitboxes;
            if (!driver.showHitboxes) Send(new RequestHate(false));
        }),
        ["scan"] = From(30, HandleScan),
        ["cells"] = From(30, (_, _) => new ResponseChat(Area.currentArea?.Cells.Keys ?? Enumerable.Empty<string>()).Execute()),
        ["info"] = From(40, (_, _) => Notice($"Info:\n    Game Version: {Main.Version}\n    Platform: {Platform.Name}")),
        ["mapinfo"] = From(40, HandleMapInfo),
        ["shop"] = From(30, WithValue(word =>
        {
            int id = Whole(word);
            Notice($"Opening Shop ID#{word}.");
            Send(new RequestLoadShop(id));
        })),
        ["anim"] = WithValue(state => Entity.mainPlayer?.doEmote(state, false)),
        ["barber"] = From(40, Later("The old hair screen")),
        ["bank"] = OrRefused(50, Later("The bank")),
        ["dailies"] = OrRefused(100, Later("The list of tasks")),
        ["completetask"] = OrRefused(100, (_, words) =>
        {
            if (!int.TryParse(First(words), CultureInfo.InvariantCulture, out int id)) Warn("Usage: /completetask <id>");
            else Warn($"No task with id {id}. Tasks only exist while /dailies is open.");
        }),
        ["testreport"] = OrRefused(100, Later("The report window")),
        ["clearcache"] = From(30, (_, _) => SpawnBubble(Entity.mainPlayer!.Name, "Cleared Cache: " + ClearCache.Clear())),
        ["loot"] = From(100, Forward),
        ["clear"] = From(40, HandleClear),
        ["deleteapop"] = (cmd, words) =>
        {
            if (Entity.mainPlayer?.target is Monster monster) Forward(cmd, [cmd, Number(monster.ID), Number(monster.monMapID), .. words.Skip(1)]);
        },
        ["timescale"] = From(50, HandleTimeScale),
        ["dlogin"] = WithValue(word =>
        {
            Engine.Platform.Store.SetText("DLogin", word);
            Notice("DLogin Set");
        }),
        ["dpass"] = WithValue(word =>
        {
            if (Engine.Platform.Secrets.Current.Write("DPassword", word)) Notice("DPass Set");
            else Warn("The word could not be kept.");
        }),
    };

    static readonly clearFactory ClearFactory = new()
    {
        constructors =
        {
            ["quest"] = ids => new requestClearQuest(ids), ["quests"] = ids => new requestClearQuest(ids),
            ["item"] = words => new requestClearItem(words), ["apop"] = words => new requestClearApop(words),
        },
    };

    [PerVisit] static Monster? pendingMonDrops;

    static void Forward(string cmd, string[] words) => Send(new RequestCmd(cmd, words));

    /// <summary>A command whose window or whose part of the game is not built yet.</summary>
    static Action<string, string[]> Later(string what) => (_, _) => Notice(what + " is not there yet.");

    /// <summary>Does nothing for players who hold fewer keys.</summary>
    static Action<string, string[]> From(int level, Action<string, string[]> handler) => (cmd, words) =>
    {
        if (Entity.mainPlayer is { } player && player.hasAccess(level)) handler(cmd, words);
    };

    /// <summary>Has an answer for players who hold fewer keys.</summary>
    static Action<string, string[]> OrRefused(int level, Action<string, string[]> handler, string refusal = "You can not use that command.") => (cmd, words) =>
    {
        if (!PlayerAccessLessThan(level, refusal)) handler(cmd, words);
    };

    static Action<string, string[]> OnPlayer(Func<string, Request> request) => (_, words) =>
    {
        if (ExtractTargetName(words) is { Length: > 0 } name) Send(request(name));
    };

    static Action<string, string[]> WithValue(Action<string> act, string? complaint = null) => (_, words) =>
    {
        if (First(words) is { Length: > 0 } word) act(word);
        else if (complaint != null) Log.Info(complaint);
    };

    static Action<string, string[]> WithNumber(Action<int> act) => (_, words) =>
    {
        if (int.TryParse(First(words), CultureInfo.InvariantCulture, out int number)) act(number);
    };

    static int Whole(string word) => int.TryParse(word, CultureInfo.InvariantCulture, out int number) ? number : throw new ArgumentException($"'{word}' is not a whole number.");

    static void HandlePartyInvite(string cmd, string[] words)
    {
        if (First(words) == "") return;
        if (Party.CanInvite) Send(new RequestPartyInvite(Rest(words)));
        else Warn("Only the party leader can invite new members.");
    }

    static void HandleIgnore(string cmd, string[] words)
    {
        string name = ExtractTargetName(words);
        if (name == "") Warn("Usage: /ignore <name>");
        else if (IsMe(name)) Warn("You can not ignore yourself.");
        else if (SettingsManager.IsIgnoring(name)) Warn(name + " is already on your ignore list.");
        else
        {
            SettingsManager.Ignore(name);
            Notice("Ignored player: " + name);
        }
    }

    static void HandleUnignore(string cmd, string[] words)
    {
        string name = ExtractTargetName(words);
        if (name == "") Warn("Usage: /unignore <name>");
        else if (!SettingsManager.IsIgnoring(name)) Warn(name + " is not on your ignore list.");
        else
        {
            SettingsManager.UnIgnore(name);
            Notice("Unignored player: " + name);
        }
    }

    static void HandleIgnoreList(string cmd, string[] words)
    {
        var names = SettingsManager.ignoreList;
        Notice(names.Count == 0 ? "Your ignore list is empty." : $"Ignored players ({names.Count}): {string.Join(", ", names)}");
    }

    /// <summary>A plain name means the map in whatever copy; a number behind it, one certain copy.</summary>
    static void HandleJoin(string cmd, string[] words)
    {
        string target = First(words), here = Area.currentArea?.Name ?? "";
        if (target == "") return;
        if (target.Equals("house", StringComparison.OrdinalIgnoreCase))
        {
            Warn("Use /house to visit houses.");
            return;
        }
        if (words.Length > 2 && !target.Contains('-') && int.TryParse(words[2], CultureInfo.InvariantCulture, out _)) target += "-" + words[2];
        if (!target.Contains('-')) here = here.Split('-')[0];
        if (target.Equals(here, StringComparison.OrdinalIgnoreCase)) Warn("You can't join the same map you are already in.");
        else Area.moveToArea(target);
    }

    static void HandleCell(string cmd, string[] words)
    {
        string cell = First(words);
        if (cell == "") return;
        if (cell == Entity.mainPlayer?.Frame) Warn($"You are already in the {cell} cell.");
        else if (Area.currentArea is { } area && area.hasCell(cell)) area.GoToCell(cell, words.Length > 2 ? words[2] : "");
        else Warn($"Cell: {cell} does not exist.");
    }

    static void HandleSetEmote(string cmd, string[] words)
    {
        int slots = SettingsManager.CustomEmoteSlots;
        if (words.Length != 3 || !int.TryParse(words[1], CultureInfo.InvariantCulture, out int slot) || slot < 1 || slot > slots)
        {
            Warn($"Usage: /setemote <1-{slots}> <emote>   e.g. /setemote 2 dance");
            return;
        }
        string emote = words[2].StartsWith('/') ? words[2] : "/" + words[2];
        if (EmoteManager.Instance?.GetEmote(emote) == null)
        {
            Warn($"There is no emote called {emote}.");
            return;
        }
        SettingsManager.SaveCustomEmote(slot, emote);
        string key = KeyBindings.FindById("emote" + slot) is { } binding ? $" ({KeyBindings.DisplayName(binding.CurrentKey)})" : "";
        Notice($"Custom Emote {slot} is now {emote}{key}");
    }

    static void HandleQAccept(string cmd, string[] words) => WithQuest(words, id =>
    {
        if (id < 1)
        {
            Warn("Bad Quest value sent.");
            return;
        }
        Send(new RequestQuestAccept(id));
        Notice($"Accepting Quest : {id} : {Quests.Get(id)?.Name}");
    });

    static void HandleQReset(string cmd, string[] words) => WithQuest(words, id =>
    {
        Forward(cmd, words);
        if (id == 0) Warn("Bad Quest value sent.");
        else Notice($"Resetting Quest Chain starting at : {id} : {Quests.Get(id)?.Name}");
    });

    /// <summary>Acts when the quest is known; the server is asked for one that is not.</summary>
    static void WithQuest(string[] words, Action<int> act)
    {
        if (!int.TryParse(First(words), CultureInfo.InvariantCulture, out int id)) return;
        if (Quests.Get(id) != null)
        {
            act(id);
            return;
        }
        Quests.OnQuestUpdated.Add(Loaded);
        Send(new RequestGetQuests([id]));

        void Loaded()
        {
            Quests.OnQuestUpdated.Remove(Loaded);
            act(id);
        }
    }

    static void HandleDie(string cmd, string[] words)
    {
        if (Entity.mainPlayer is not { } player) return;
        Send(player.HP < 1 ? new RequestResPlayerTimed(player.ID) : new RequestKillTarget(player.TargetString));
    }

    static void HandleMonDrops(string cmd, string[] words)
    {
        pendingMonDrops = Entity.mainPlayer?.target as Monster;
        if (pendingMonDrops == null) Notice("Target a monster first.");
        else Send(new RequestGetMonDrops(pendingMonDrops.ID));
    }

    static void PrintMonDrops((int Monster, List<MonDropItem>? Drops) answer)
    {
        if (pendingMonDrops is not { } monster || monster.ID != answer.Monster) return;
        pendingMonDrops = null;
        var lines = (answer.Drops ?? []).Where(drop => drop is { ItemData: not null, Hide: false }).Select(static drop =>
        {
            string quantity = drop.Quantity < drop.QtyMax ? $" x{drop.Quantity}-{drop.QtyMax}" : drop.Quantity >= 2 ? $" x{drop.Quantity}" : "";
            string rate = ResponseGetMonDrops.CanSeeDropRates ? string.Create(CultureInfo.InvariantCulture, $"  {drop.Rate * 100:0.##}%") : "";
            return $"\n    {drop.ItemData!.Name}{quantity}{rate}";
        });
        Notice($"Drops for {monster.Name}:{string.Concat(lines.DefaultIfEmpty(" none"))}");
    }

    static void ShowMarkers(bool show)
    {
        DebugSprite._showAll = show;
        Game.ToggleDevMode(show);
    }

    static void HandleScan(string cmd, string[] words)
    {
        var me = Entity.mainPlayer!;
        string text = me.target switch
        {
            null => "No player targeted",
            Player it => $"Targeting ID={it.ID} Name={it.Name} Level={it.Level} Access={it.AccessLevel}  Upgrade={DateTime.Now.Date.AddDays(it.UpgradeDays):d}",
            _ => "Sorry, you are not targeting a valid player",
        };
        ResponseChat.ChatUpdate.Raise(new(text, me.Name, "Admin"));
    }

    static void HandleMapInfo(string cmd, string[] words)
    {
        if (Area.currentArea is { } area)
            Notice($"Map Info:\n    Map ID: {area.ID}\n    Map Name: {area.Name}\n    Join Command: /join {area.Name?.ToLowerInvariant()}\n    Current Cell ID: {Entity.mainPlayer?.Frame}");
    }

    static void HandleClear(string cmd, string[] words)
    {
        if (First(words) == "") Forward(cmd, words);
        else Send(ClearFactory.CreateMessage(words[1], words[2..]));
    }

    static void HandleTimeScale(string cmd, string[] words)
    {
        var clock = Host.Current.Clock;
        if (First(words) is not { Length: > 0 } word)
        {
            Log.Info("Invalid timescale. Setting it to 1");
            clock.Scale = 1;
        }
        else if (!float.TryParse(word, CultureInfo.InvariantCulture, out float factor) || factor is not <= FastestTime) throw new ArgumentException($"Time can not run {word} times as fast.");
        else if (factor <= 0) Log.Info("Why would you do that?");
        else
        {
            Log.Info("Setting time scale to :" + word);
            clock.Scale = factor;
        }
    }
}
