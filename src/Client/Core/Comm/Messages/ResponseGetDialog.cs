/*
 * Passes a dialog's JSON text to the subscribers of LoadedDialog when executed.
 */
namespace Everglow.Core.Comm.Messages;

public sealed class ResponseGetDialog : Response
{
    public DialogData? data;

    public ResponseGetDialog() => Cmd = "getDialog";

    /// <summary>Receives the dialog's text.</summary>
    public static event Action<string?>? LoadedDialog;

    /// <summary>
    /// Without data the subscribers are still called, with null, so they must accept it.
    /// </summary>
    public override void Execute() => LoadedDialog?.Invoke(data?.JsonText);
}

public sealed class DialogData
{
    public int ID;
    public string? JsonText;
}
