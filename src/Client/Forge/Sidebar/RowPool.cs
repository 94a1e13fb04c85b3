namespace Everglow.Forge;

/// <summary>Shows each thing in a row of its own. Rows are copies of a hidden model, made when they are first needed.</summary>
sealed class RowPool<TRow>(TRow model) where TRow : Component
{
    readonly List<TRow> rows = [];

    public void Show<T>(IReadOnlyList<T> things, Action<TRow, T> fill)
    {
        while (rows.Count < things.Count) rows.Add(model.Object.Clone(model.Transform.Parent).Get<TRow>()!);
        for (int i = 0; i < rows.Count; i++)
        {
            rows[i].Object.IsActive = i < things.Count;
            if (i < things.Count) fill(rows[i], things[i]);
        }
    }
}
