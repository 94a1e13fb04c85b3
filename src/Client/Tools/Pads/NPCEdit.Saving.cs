using Everglow.Editing;
using Everglow.Entities;
using Everglow.Social;
using Everglow.Staff;
using Everglow.Ui;
using Everglow.World;
using Newtonsoft.Json;

namespace Everglow.Tools;

// Saving: what is not saved, what others have saved meanwhile, and what the server says.
public sealed partial class NPCEdit
{
    const float TimeToDecide = 10;
    /// <summary>So many contested values fit into a question.</summary>
    const int MostNamed = 8;

    /// <summary>The pads that are not saved, as <see cref="Written"/> writes them.</summary>
    StoredWork<string> changes = new("");
    /// <summary>Whether everything shall be saved as soon as it is known what others have saved.</summary>
    bool isSaving;
    /// <summary>Whether it is hidden because everything was sent.</summary>
    bool isAway;

    /// <summary>Whether the server has got everything, but may still refuse some of it.</summary>
    bool MayBeRefused => !changes.IsChanged && changes.Stored != "";

    /// <summary>Goes on with what was not saved when staff left the map or the game.</summary>
    /// <returns>Whether there is something.</returns>
    bool TakeUpDraft()
    {
        // By the number of the map.
        changes = new("", new("pads", goWithWorld: true, Entity.mainPlayer?.Name ?? ""), Area.currentArea?.ID ?? 0);
        if (changes.TakeDraft() is not { } left) return false;
        try
        {
            string work = JsonConvert.DeserializeObject<string>(left.Work)!;
            pads = JsonConvert.DeserializeObject<List<PadDraft>>(work)!.ConvertAll(static one => new PadListItem(one));
            changes.Restore(work, left.Changed);
            return true;
        }
        catch (JsonException error)
        {
            Log.Error($"pads that were not saved cannot be read: {error.Message}");
            return false;
        }
    }

    /// <summary>Asks the server what others have saved. The answer comes through <see cref="Open"/>.</summary>
    void LookForOthers() => PendingRequests.Send(new RequestGetMapSapwns(), answer =>
    {
        if (!isSaving || !this.IsAlive()) return;
        if (answer != null) Meet(answer);          // somebody else has got it first
        else SendAll();                            // not every server tells
        isSaving = false;
    });

    /// <summary>Brings the changes together with what the server has now.</summary>
    /// <remarks>It takes only whole pads, so a save would undo what others have changed there.</remarks>
    void Meet(ResponseMapPadData answer)
    {
        var merge = new PadMerge();
        Take(merge, answer);
        if (isSaving)
        {
            isSaving = false;
            if (merge.Contested.Count == 0) SendAll();
            else AskWhichCount(merge, answer);
        }
        else if (string.Join(", ", merge.Contested.Select(static one => one.Pad).Distinct()) is { Length: > 0 } numbers)
            Toaster.Toast($"Meanwhile, somebody has changed pad {numbers}. When you save yours, you can choose.", TimeToDecide);
    }

    void Take(PadMerge merge, ResponseMapPadData answer)
    {
        pads = merge.Merge(answer.padData?.Values.ToList() ?? [], pads.FindAll(static one => one.HasChanges));
        foreach (var one in pads) one.RefreshChanges();
        ListFrames();
        ListPads();
        var chosen = pads.Find(one => one == pad || !one.IsNew && one.Pad.ID == pad?.Pad.ID);
        if (chosen != null && chosen == pad) RefreshPadChanges();              // staff may be in the middle of a word
        else Select(chosen, chosen?.Monsters.Find(one => one.Data.ID == monster?.Data.ID));
    }

    void AskWhichCount(PadMerge merge, ResponseMapPadData answer)
    {
        var (its, contested) = (pads, merge.Contested);
        var lines = contested.Take(MostNamed).Select(static one => one.Line);
        if (contested.Count > MostNamed) lines = lines.Append($"and {contested.Count - MostNamed} more");
        VersionQuestion.Ask(this, Question, $"""
            Meanwhile, somebody has changed the same as you.

            {string.Join('\n', lines)}

            Which version do you want to save?
            """, () => Decide(PadChoice.Mine), () => Decide(PadChoice.Theirs), () => pads == its);

        void Decide(PadChoice choice)
        {
            if (!this.IsAlive() || pads != its) return;
            Take(new(choice), answer);
            if (choice == PadChoice.Mine) SaveNPC();
        }
    }

    string Written()
    {
        var unsaved = pads.Where(static one => one.HasChanges).Select(static one => one.Written()).ToList();
        return unsaved.Count == 0 ? "" : JsonConvert.SerializeObject(unsaved);
    }

    /// <summary>Saves everything that has changed. The window stays until the server has taken the pads.</summary>
    [Bindable]
    public void SaveNPC()
    {
        if (!changes.IsChanged || changes.IsAllSent) return;
        isSaving = true;
        LookForOthers();
    }

    /// <remarks>
    /// Not every server answers typed commands, or each change. So the window does not wait for these, and comes back when one is refused.
    /// </remarks>
    void SendAll()
    {
        int newest = pads.Select(static one => one.Pad.ID).DefaultIfEmpty().Max();
        var requests = pads.Where(static one => one.HasChanges).SelectMany(one => one.Save(newest)).ToList();
        if (requests.Count == 0)                   // the server had taken them already, and only its answer was lost
        {
            Tellum.Instance?.sendRequest(new requestReloadMap());
            Finish();
            return;
        }
        changes.Change(Written());
        string sent = changes.Now;
        var pad = requests.FindLast(static one => one is not RequestMonsterEdit);
        var awaited = pad ?? requests[^1];
        foreach (var request in requests)
            if (request != awaited) Tellum.Instance?.sendRequest(request);
            else changes.Send(request, _ => sent, static answer => answer.success, Ended);
        if (pad == null) StepAside();
    }

    void Ended(ResponseMapEdit? answer)
    {
        if (!this.IsAlive()) return;
        if (answer == null && !isAway) Toaster.Toast(PendingRequests.TryAgain);
        else if (MayBeRefused) StepAside();
    }

    void StepAside()
    {
        Hide();
        isAway = true;
    }

    /// <summary>Something was refused, and nobody knows what: all of it is unsaved again.</summary>
    void TakeBack()
    {
        if (changes.Stored != "") changes.Confirm("");
        if (isAway && !Player.IsOutOfPlay) GameWindows.Open<NPCEdit>();
    }

    void Discard()
    {
        changes.Discard();
        Finish();
    }
}
