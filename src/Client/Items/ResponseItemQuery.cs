/*
 * Hands the item of an "itemQuery" answer, which may be null, to the listeners of
 * OnItemInfoReceived.
 */
using Everglow.Entities;

namespace Everglow.Items;

public sealed class ResponseItemQuery : Response
{
    public Item? item;

    public ResponseItemQuery() => Cmd = "itemQuery";

    public static Signal<Item?> OnItemInfoReceived { get; } = new();

    public override void Execute() => OnItemInfoReceived.Raise(item);
}
