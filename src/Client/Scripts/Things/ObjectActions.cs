using Everglow.Engine.Graphics;
using Everglow.Engine.Text;
using Everglow.Figures;
using Everglow.Story;

namespace Everglow.Scripts;

/// <summary>Shows something.</summary>
[ForArchives]
public sealed class AS_Enable_GameObject : ActionScript
{
    public SceneObject? GameObjectToEnable;

    public override string CustomInspectorName() => $"Enable ({GameObjectToEnable?.Name ?? "NONE SET!"})";

    public override void StartAction()
    {
        if (GameObjectToEnable.IsAlive()) GameObjectToEnable.IsActive = true;
    }
}

/// <summary>Hides something, at once or after a time.</summary>
[ForArchives]
public sealed class AS_Disable_GameObject : ActionScript
{
    public SceneObject? GameObjectToDisable;
    public float DelayTime;

    public override string CustomInspectorName() => $"Disable ({GameObjectToDisable?.Name ?? "NONE SET!"})";

    public override void StartAction()
    {
        if (!GameObjectToDisable.IsAlive()) Log.Error($"{Object.Name}'s AS_Disable Game Object is NULL! Drag one in.");
        else if (DelayTime <= 0) GameObjectToDisable.IsActive = false;
        else Run(DisableLater(GameObjectToDisable));
    }

    IEnumerator<Wait> DisableLater(SceneObject it)
    {
        yield return Wait.Seconds(DelayTime);
        if (it.IsAlive()) it.IsActive = false;
    }
}

/// <summary>A step that does the same to several things.</summary>
public abstract class TargetsAction : ActionScript
{
    public List<SceneObject?> Targets = [];

    public sealed override void StartAction()
    {
        foreach (var it in Targets)
            if (it.IsAlive()) Change(it);
    }

    protected abstract void Change(SceneObject it);
}

[ForArchives]
public sealed class AS_Enable_GameObjects : TargetsAction
{
    protected override void Change(SceneObject it) => it.IsActive = true;
}

[ForArchives]
public sealed class AS_Disable_GameObjects : TargetsAction
{
    protected override void Change(SceneObject it) => it.IsActive = false;
}

/// <summary>Shows or hides several things, each by its own chance if it is left to that.</summary>
[ForArchives]
public sealed class AS_GameObjectEnabledAdvanced : TargetsAction
{
    public enum EnableOptions { Enable, Disable, Toggle, Random, RandomOnOnly, RandomOffOnly }

    public EnableOptions enableOption;
    public float chance = 1;

    protected override void Change(SceneObject it)
    {
        bool isDrawn = enableOption >= EnableOptions.Random && Random.Shared.NextSingle() < chance;
        it.IsActive = enableOption switch
        {
            EnableOptions.Enable => true,
            EnableOptions.Disable => false,
            EnableOptions.Toggle => !it.IsActive,
            EnableOptions.Random => isDrawn,
            EnableOptions.RandomOnOnly => isDrawn || it.IsActive,
            _ => !isDrawn && it.IsActive,
        };
    }
}

/// <summary>Removes what the step works on.</summary>
[ForArchives]
public sealed class AS_DestroyMe : ActionScript
{
    public float DelayTime;

    public override string CustomInspectorName() => "Destroy Me";
    public override void StartAction() => Remove(myGameObject, MathF.Max(DelayTime, 0));
    [Bindable] public new void DestroyNow() => Remove(myGameObject);
}

/// <summary>Tints a sprite.</summary>
[ForArchives]
public sealed class AS_ChangeColor : ActionScript
{
    public SpriteRenderer? spriteRenderer;
    public Color tint = Color.White;

    public override string CustomInspectorName() => "Change Color (Sprite)";

    public override void StartAction()
    {
        spriteRenderer = spriteRenderer.OrNull() ?? Object.Get<SpriteRenderer>();
        if (spriteRenderer != null) spriteRenderer.Color = tint;
    }
}

/// <summary>Writes on a sign, which may name what the player is or has done.</summary>
[ForArchives]
public sealed class AS_TextMeshPro : ActionScript
{
    public enum GetTextFrom { Text, Omni_MetaData }

    /// <summary>A label of the interface, or one in the world.</summary>
    public TextLabel? textLabel;
    public WorldText? worldLabel;
    public GetTextFrom getTextFrom;
    public string text = "";
    public Omni_MetaData? omniMetaData;

    public override string CustomInspectorName() => "Text: " + text;

    public override void StartAction()
    {
        string shown = StringReplace.Replace(getTextFrom == GetTextFrom.Text ? text
            : omniMetaData.OrNull()?.MetaData ?? "Meta Data was NULL");
        if (textLabel.IsAlive()) textLabel.Text = shown;
        else if (worldLabel.IsAlive()) worldLabel.Text = shown;
        else Log.Warning($"{Object.Name}: the label of AS_TextMeshPro is not assigned.");
    }
}

/// <summary>Calls whatever the map has bound to it.</summary>
[ForArchives]
public sealed class AS_DoEvent : ActionScript
{
    public Signal Events { get; } = new();

    public override void StartAction() => InvokeEventNow();
    [Bindable] public void InvokeEventNow() => Events.Raise();
}

/// <summary>The same, as older maps call it.</summary>
[ForArchives]
public sealed class AS_Do_Event_Simple : ActionScript
{
    public Signal Events { get; } = new();

    public override void StartAction() => Events.Raise();
}

/// <summary>Writes to the log, for those who build maps.</summary>
[ForArchives]
public sealed class AS_DebugLog : ActionScript
{
    public enum LogType { Log, Warning, Error }

    public string debugLogMessage = "";
    public LogType logType;

    public override string CustomInspectorName() => $"{logType} \"{debugLogMessage}\"";

    public override void StartAction() =>
        Log.Write(logType switch { LogType.Error => LogLevel.Error, LogType.Warning => LogLevel.Warning, _ => LogLevel.Info },
            StringReplace.Replace(debugLogMessage));
}

/// <summary>Writes to the log, and leads on.</summary>
[ForArchives]
public sealed class AS_DebugLog_withEndActions : ActionScriptWithEndActions
{
    public string debugLogMessage = "";

    public override string CustomInspectorName() => $"Log \"{debugLogMessage}\"";

    public override void StartAction()
    {
        Log.Info(StringReplace.Replace(debugLogMessage));
        EndAction();
    }
}
