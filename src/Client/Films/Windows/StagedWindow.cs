using Everglow.Editing;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Story;

namespace Everglow.Films;

/// <summary>The properties of something on the stage: a table of rows, each with values of the line that places it.</summary>
public abstract class StagedWindow : Component
{
    [Required] public TextLabel title = null!;
    [Required] public StageDrag drag = null!;

    readonly List<(PropertyRow Row, int[] Values)> rows = [];

    protected static Dialogger_EditorManager Editor => Dialogger_EditorManager.Instance!;

    /// <summary>What it shows, on the present stage.</summary>
    public IStaged? Thing { get; private set; }

    public void Show(IStaged thing)
    {
        // What is still being typed belongs to the former one.
        if (thing != Thing) TextInput.Active?.Deactivate();
        Thing = thing;
        if (IsRunning) Fill();
        else Object.IsActive = true;
    }

    protected override void OnEnabled()
    {
        drag.Thing = () => Thing;
        Hear(Editor.Refreshed, Fill);
        Hear(Editor.Edited, thing =>
        {
            if (thing == Thing) Fill();
        });
        Fill();
    }

    void Fill()
    {
        if (Thing == null) return;
        // Until the cast is there, nothing could take what somebody types.
        Object.Get<CanvasGroup>()!.Interactable = !Editor.player.IsAssetLoadInProgress;
        Thing = Editor.Present(Thing) ?? Thing;
        Fill(Thing.Line);
    }

    /// <param name="line">The line that places the thing as it stands now.</param>
    protected virtual void Fill(Dialogger_Command line)
    {
        foreach (var (row, values) in rows) row.Show([.. values.Select(line.GetString)]);
    }

    /// <summary>Lets a row show values of the line, and change them.</summary>
    protected void Bind(PropertyRow row, params int[] values)
    {
        rows.Add((row, values));
        row.Edited.Add(() => Set([.. values.Select((value, i) => (value, row[i]))]));
    }

    protected void Set(params IEnumerable<(int Value, string Text)> changes) =>
        Editor.Change(Thing!, changes.Aggregate(Thing!.Line, static (line, change) => line.With(change.Value, change.Text)));
}

/// <summary>The properties of something that moves to its place, and shakes there.</summary>
public abstract class MovingWindow : StagedWindow
{
    /// <summary>What a shake begins with, so that choosing its kind shows one.</summary>
    const float UsualPower = 10, UsualTime = 0.5f;

    [Required] public PropertyRow ease = null!, seconds = null!, curve = null!;
    [Required] public PropertyRow ShakePower = null!, ShakeDuration = null!, shakeKind = null!;

    /// <summary>The value of its line that holds the movement.</summary>
    protected abstract int Movement { get; }

    protected override void OnCreated()
    {
        foreach (var row in (ReadOnlySpan<PropertyRow>)[ease, seconds, ShakePower, ShakeDuration, shakeKind]) row.Edited.Add(Move);
    }

    void Move()
    {
        float time = ease.Whole > 0 && seconds.Number() <= 0 ? 1 : seconds.Number();
        Set((Movement, new Motion(time, ease.Whole, ShakePower.Number(), ShakeDuration.Number(), shakeKind.Whole).ToString()));
    }

    protected override void Fill(Dialogger_Command line)
    {
        base.Fill(line);
        var motion = Motion.Read(line.GetString(Movement));
        ease.Show($"{motion.Ease}");
        seconds.Show($"{motion.Seconds}");
        seconds.Object.IsActive = curve.Object.IsActive = motion.Ease > 0;
        shakeKind.Show($"{motion.ShakeKind}");
        // Without a shake there is nothing to show, but what somebody has typed for the next one.
        if (motion.ShakeKind == 0 && ShakePower.Text != "") return;
        if (motion.ShakeKind == 0) motion = new(0, 0, UsualPower, UsualTime);
        ShakePower.Show($"{motion.ShakePower}");
        ShakeDuration.Show($"{motion.ShakeTime}");
    }
}
