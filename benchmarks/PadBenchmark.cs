/*
 * Measures how much main-thread time the pad editor takes to open with a large map reply and then
 * to move one pad. Each round closes the editor, gives that two frames, then posts the reply and
 * adds up the two frames in which the window opens. The last round leaves the editor open, and the
 * moving test depends on that.
 */
using Everglow.Core;
using Everglow.Entities;
using Everglow.Staff;
using Everglow.Tools;
using Everglow.Ui;

namespace Everglow.Benchmarks;

/// <summary>The editor for pads on a map that is full of them.</summary>
static class PadBenchmark
{
    const int Pads = 300, Times = 10;

    public static void Run()
    {
        using var town = new Town();
        Entity.mainPlayer!.AccessLevel = Access.Editor;
        // The clock is read after posting, so the result is the cost of the frame that follows.
        double Frame(Action? work = null)
        {
            if (work != null) town.Host.Post(work);
            double before = Town.Worked;
            town.Host.RunFrame(0.016f);
            return Town.Worked - before;
        }

        double first = 0, usual = double.MaxValue;
        for (int i = 0; i < Times; i++)
        {
            Frame(GameWindows.Close<NPCEdit>);
            Frame();
            var answer = new ResponseMapPadData { padData = Enumerable.Range(1, Pads).ToDictionary(static id => id, Make) };
            NPCEdit.PadToSelectOnOpen = Pads / 2;
            // It is drawn one frame later.
            double opening = Frame(answer.Execute) + Frame();
            if (i == 0) first = opening;
            usual = Math.Min(usual, opening);
        }
        Table.Add($"the editor for {Pads} pads opens", first, 39);
        Table.Add("the same again", usual, 9);
        double moving = double.MaxValue;
        for (int i = 0; i < Times; i++) moving = Math.Min(moving, Frame(GameWindows.Find<NPCEdit>()!.IncreaseXPosition));
        Table.Add("a frame in which a pad is moved", moving, 0.8);
    }

    /// <summary>
    /// Spreads the pads evenly: 300 ids modulo 20 give 15 pads in each of 20 cells.
    /// </summary>
    static PadData Make(int id) => new()
    {
        ID = id, X = id, Frame = $"Cell {id % 20}", RequirementData = """[{"Type":"Level","Operator":0,"FailMessage":"","Level":3}]""",
        NPCData = [new() { ID = 101, Name = "Mirelet" }, new() { ID = 102, Name = "Bramblewolf" }],
    };
}
