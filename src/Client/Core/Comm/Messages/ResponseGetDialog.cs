namespace Everglow.Core.Comm.Messages;

public sealed class ResponseGetDialog : Response
{
    public DialogData? data;

    public ResponseGetDialog() => Cmd = "getDialog";
}

public sealed class DialogData
{
    public int ID;
    public string? JsonText;
}
