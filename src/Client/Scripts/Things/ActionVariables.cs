namespace Everglow.Scripts;

/// <summary>What maps remember, by name. It lasts until the game is closed.</summary>
public static class ActionVariables
{
    static readonly Dictionary<string, object?> actionVariables = [];

    /// <summary>Raised with a name and its value each time that it is set, changed or not.</summary>
    public static Signal<(string Name, object? Value)> OnVariableChanged { get; } = new();

    public static void Set(string name, object? value)
    {
        actionVariables[name] = value;
        OnVariableChanged.Raise((name, value));
    }

    /// <summary>The value, if there is one of exactly this type.</summary>
    public static T Get<T>(string name, T fallback) =>
        actionVariables.TryGetValue(name, out object? value) && value is T known ? known : fallback;

    public static bool Has(string name) => actionVariables.ContainsKey(name);
    public static string GetAsString(string name, string fallback) =>
        actionVariables.GetValueOrDefault(name) is { } value ? Convert.ToString(value) ?? fallback : fallback;
    public static void Remove(string name) => actionVariables.Remove(name);
    public static void Clear() => actionVariables.Clear();

    /// <summary>The text that stands for a variable in dialogs, such as "@int(visits)".</summary>
    internal static string Text(string kind, string name) => kind switch
    {
        "int" => Get(name, 0).ToString(),
        "float" => Get(name, 0f).ToString(),
        "bool" => Get(name, false).ToString(),
        "string" => Get(name, ""),
        _ => GetAsString(name, "0"),
    };

    public static void DebugAll()
    {
        if (actionVariables.Count == 0) Log.Warning("[ActionVariables] No variables found.");
        foreach (var (name, value) in actionVariables) Log.Warning($"[ActionVariables] {name} ({value?.GetType().Name}) = {value}");
    }
}

/// <summary>Gives a variable a value.</summary>
public abstract class SetVariableAction<T> : ActionScript
{
    public string variableName = "Test";
    public T value = default!;

    public override string CustomInspectorName() => $"Set Variable: {variableName} = \"{value}\"";
    public override void StartAction() => ActionVariables.Set(variableName, value);
}

[ForArchives]
public sealed class AS_SetVariable_Bool : SetVariableAction<bool>
{
    public AS_SetVariable_Bool() => (variableName, value) = ("BoolTest", true);
}

[ForArchives]
public sealed class AS_SetVariable_Int : SetVariableAction<int>
{
    public AS_SetVariable_Int() => (variableName, value) = ("NumberTest", 1);
}

[ForArchives]
public sealed class AS_SetVariable_Float : SetVariableAction<float>
{
    public AS_SetVariable_Float() => (variableName, value) = ("FloatTest", 1);
}

[ForArchives]
public sealed class AS_SetVariable_String : SetVariableAction<string>
{
    public AS_SetVariable_String() => value = "Goodbye Universe!";
}

/// <summary>Adds to a variable; one that is no whole number starts at 0.</summary>
[ForArchives]
public sealed class AS_AddVariable_Int : ActionScript
{
    public string variableName = "NumberTest";
    public int addAmount = 1;

    public override string CustomInspectorName() =>
        $"Add Variable: {variableName} {(addAmount < 0 ? '-' : '+')} {Math.Abs((long)addAmount)}";
    public override void StartAction() => ActionVariables.Set(variableName, unchecked(ActionVariables.Get(variableName, 0) + addAmount));
}

[ForArchives]
public sealed class AS_RemoveVariable : ActionScript
{
    public string variableName = "Test";

    public override string CustomInspectorName() => "Remove Variable: " + variableName;
    public override void StartAction() => ActionVariables.Remove(variableName);
}

/// <summary>Writes all variables to the log.</summary>
[ForArchives]
public sealed class AS_VariableDebug : ActionScript
{
    public override string CustomInspectorName() => "Debug ActionVariables";
    public override void StartAction() => ActionVariables.DebugAll();
}
