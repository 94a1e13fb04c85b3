namespace Everglow.Entities;

/// <summary>The data of a sign-in that the visit needs.</summary>
public sealed class DataManager : Singleton<DataManager>
{
    public ResponseLogin? MainLogin;
    [Engine.Resources.CodeOnly] public string Token = "";
}
