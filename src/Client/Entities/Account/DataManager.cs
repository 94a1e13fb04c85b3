namespace Everglow.Entities;

/// <summary>What a sign-in leaves for the visit.</summary>
public sealed class DataManager : Singleton<DataManager>
{
    public ResponseLogin? MainLogin;
    [Engine.Resources.CodeOnly] public string Token = "";
}
