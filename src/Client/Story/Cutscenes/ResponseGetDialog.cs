namespace Everglow.Story;

public sealed class ResponseGetDialog : Response
{
    public DialogData? data;

    public ResponseGetDialog() => Cmd = "getDialog";

    /// <summary>Raised with the dialog's text.</summary>
    public static Signal<string?> LoadedDialog { get; } = new();

    public override void Execute() => LoadedDialog.Raise(data?.JsonText);
}

public sealed class DialogData
{
    public int ID;
    public string? JsonText;
}
