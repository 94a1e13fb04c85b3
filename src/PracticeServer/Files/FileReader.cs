using System.Globalization;
using System.Reflection;
using Newtonsoft.Json;
using Newtonsoft.Json.Serialization;

namespace Everglow.PracticeServer.Files;

/// <summary>Reads the files of the practice world into their records, and tells every member that no record knows and every one that is missing.</summary>
sealed class FileReader : DefaultContractResolver
{
    static readonly (string File, Type Kind)[] files =
    [
        ("achievements", typeof(AchievementsFile)), ("chat", typeof(ChatFile)), ("classes", typeof(ClassesFile)), ("cutscenes", typeof(CutscenesFile)),
        ("dialogs", typeof(DialogsFile)), ("forge", typeof(ForgeFile)), ("gems", typeof(GemsFile)), ("items", typeof(ItemsFile)), ("monsters", typeof(MonstersFile)),
        ("places", typeof(PlacesFile)), ("quests", typeof(QuestsFile)), ("shops", typeof(ShopsFile)), ("tasks", typeof(TasksFile))
    ];

    readonly NullabilityInfoContext nullability = new();

    /// <summary>The faults of all files below a folder.</summary>
    public static List<string> Faults(string folder)
    {
        var faults = new List<string>();
        foreach (var (file, kind) in files)
        {
            var reader = JsonSerializer.Create(new() { MissingMemberHandling = MissingMemberHandling.Error, ContractResolver = new FileReader(),
                DateParseHandling = DateParseHandling.None, Culture = CultureInfo.InvariantCulture });
            reader.Error += (_, fault) =>
            {
                if (fault.CurrentObject == fault.ErrorContext.OriginalObject) faults.Add($"{file}.json, {fault.ErrorContext.Error.Message}");
                fault.ErrorContext.Handled = true;
            };
            using var text = new JsonTextReader(new StreamReader(Path.Combine(folder, file + ".json")));
            reader.Deserialize(text, kind);
        }
        return faults;
    }

    /// <summary>What a record holds without a question mark must be there.</summary>
    protected override JsonProperty CreateProperty(MemberInfo member, MemberSerialization serialization)
    {
        var property = base.CreateProperty(member, serialization);
        if (member is PropertyInfo held) property.Required = nullability.Create(held).ReadState == NullabilityState.NotNull ? Required.Always : Required.Default;
        return property;
    }
}
