/*
 * Fills the screen from the login data when it is enabled, then loads the hero's figure and
 * equipment in the background. LoadCustomCharAsset leads that work: it loads the figure's archive,
 * MakeCharacter builds the hidden figure, and loadEquips dresses it slot by slot through Wear and
 * shows it at the end. The player may leave during any wait, so isClosing, charLoader and the
 * figure's own life tell a running load that it is out of date. The buttons pass on to other
 * states, and Release frees loaders and figure when the screen closes.
 */
using Everglow.Assets;
using Everglow.Engine.Text;
using Everglow.Entities;
using Everglow.Figures;
using Everglow.Options;
using Everglow.Settings;
using Everglow.Ui;

namespace Everglow.SignIn;

/// <summary>Shows the account's character, with buttons to enter the game and to go back.</summary>
public sealed class CharacterSelect : Component
{
    public static CharacterSelect? instance { get; private set; }

    public SceneObject? LoadingFlame;
    [Required] public SceneObject CharHolder = null!;
    public SceneObject? MemberGO, NonMemberGO;
    [Required] public TextLabel InfoText = null!;
    [Required] public TextLabel LevelCircleText = null!;
    [Required] public TextLabel NameText = null!;
    public TextLabel? GuildText;
    public TextLabel? MemberText;
    [Required] public TextLabel ServerText = null!;
    [Required] public TextLabel GoldText = null!;
    [Required] public TextLabel CoinText = null!;
    public SceneObject? KickstarterPromoGO;
    public Template? miniOptions, Options;
    public Transform? SafeArea, optionTarget;

    /// <summary>
    /// Holds the latest loader of each slot. Loaders stay here, even after a failed load, until the
    /// slot is tried again or DisposeAllLoaders runs.
    /// </summary>
    readonly Dictionary<EquipSpots, AssetBundleLoader> loadList = [];
    ComUserData? userdata;
    CustomizableCharacter? CustomChar;
    /// <summary>
    /// Also marks which load is current: LoadCustomCharAsset compares its own loader with this one
    /// after waiting.
    /// </summary>
    AssetBundleLoader? charLoader;
    Routine? charProgress;
    SceneObject? miniOptionsInstance, OptionsInstance;
    /// <summary>
    /// Set on leaving and cleared by OnEnabled; Wear reads it before each item so that no further
    /// archive is requested.
    /// </summary>
    bool isClosing;

    protected override void OnEnabled()
    {
        (instance, isClosing) = (this, false);
        var login = SessionState.LoginData;
        // Only the first character is used. A missing login, account or list and an empty list all
        // give null.
        userdata = login?.account?.chars?.FirstOrDefault();
        if (userdata == null)
        {
            // An account without a character: the player can still go back.
            UIManager.Exit();
            (NameText.Text, InfoText.Text, LevelCircleText.Text) = (login?.account?.unm ?? "", "No hero yet", "-");
            if (LoadingFlame != null) LoadingFlame.IsActive = false;
            ShowPurse(login?.account);
            SelectServer();
            return;
        }
        UILoader.LoadingProgressMsg = "Loading Character";
        // The loader state stays up until UIManager.Exit, which LoadCustomCharAsset calls at its
        // end whether or not the figure could be loaded.
        UIManager.ChangeState("Loader");
        if (LoadingFlame != null) LoadingFlame.IsActive = true;
        // Left empty until MakeCharacter, or the end of a failed load, fills in the account's
        // name.
        NameText.Text = "";
        if (GuildText != null) GuildText.Text = "";
        var worn = userdata.eqp?.GetValueOrDefault(EquipSpots.Class);
        InfoText.Text = worn?.Bundle?.Name ?? "";
        if (worn == null) UIManager.Exit();
        LevelCircleText.Text = $"{userdata.mobileLevel} (Everglow)   {userdata.intLevel} (Olderun)";
        // Neither can be null here, because userdata was found in this account's list.
        var account = login!.account!;
        if (account.iUpgDays > 0)
        {
            // Keeps the part before the first T, which is the day in an ISO timestamp. Without a
            // timestamp nothing follows the words.
            if (MemberText != null) MemberText.Text = "Active Until " + account.dUpgExp?.Split('T')[0];
            if (MemberGO != null) MemberGO.IsActive = false;
            if (NonMemberGO != null) NonMemberGO.IsActive = false;
        }
        SelectServer();
        // Removes what an earlier showing left in the holder, before the new figure is placed
        // there.
        CharHolder.Transform.ClearChildren();
        ShowPurse(account);
        // Not awaited: it returns at its first real wait, and the figure appears later.
        LoadCustomCharAsset();
        if (KickstarterPromoGO != null) KickstarterPromoGO.IsActive = false;
    }

    void ShowPurse(Account? account)
    {
        GoldText.Text = (account?.iGold ?? 0).ToString();
        CoinText.Text = (account?.iCoins ?? 0).ToString();
    }

    void SelectServer()
    {
        var servers = SessionState.LoginData?.servers ?? [];
        string last = SettingsManager.ServerName;
        // A server matches when its name contains the stored text, with case respected, so "North"
        // also finds "North 2". Otherwise the first server is taken, and with an empty list
        // selectedServer becomes null.
        var chosen = servers.Find(server => server.Name?.Contains(last, StringComparison.Ordinal) == true) ?? servers.FirstOrDefault();
        UIServerSelect.selectedServer = chosen;
        ServerText.Text = chosen?.Name ?? "No servers available";
    }

    /// <summary>
    /// Nobody can await an async void method, so failures of loading and dressing have to be caught
    /// and logged in here.
    /// </summary>
    async void LoadCustomCharAsset()
    {
        DisposeAllLoaders();
        charLoader?.Dispose();
        // Not every server can keep the order of its archives.
        var loader = charLoader = new(SessionState.LoginData?.Characters_Bundle
            ?? SessionState.LoginData?.bundles?.Values.FirstOrDefault());
        // An older progress routine would otherwise report its own loader alongside the new one.
        charProgress?.Stop();
        charProgress = Run(CharLoadProgress(loader));
        try
        {
            if (await loader.LoadAsync()) await loadEquips(MakeCharacter(loader), userdata!);
            else if (loader.isError) Log.Error("Error loading CustomizableCharacter: " + loader.Error);
        }
        catch (Exception error) { Log.Error("Error loading CustomizableCharacter: " + error.Message); }
        // Disposed only now, after the figure has been made and dressed.
        loader.Dispose();
        // A newer load has replaced charLoader, or Release has set it to null. The labels, the
        // slot loaders and the loader state are then no longer this run's to touch.
        if (charLoader != loader) return;
        // Whatever failed, the player can go on.
        DisposeAllLoaders();
        NameText.Text = SessionState.LoginData?.account?.unm ?? "";
        if (LoadingFlame != null) LoadingFlame.IsActive = false;
        if (UILoader.Instance.IsAlive()) UIManager.Exit();
    }

    /// <summary>
    /// Reports the figure's archive only; the equipment loaded afterwards does not move the
    /// progress.
    /// </summary>
    static IEnumerator<Wait> CharLoadProgress(AssetBundleLoader loader)
    {
        yield return Wait.NextFrame;
        while (!loader.isDone)
        {
            UILoader.ProgressUpdate.Raise(loader.GetProgress());
            yield return Wait.EndOfFrame;
        }
    }

    /// <summary>
    /// Throws when the archive lacks a usable figure, which LoadCustomCharAsset logs before it lets
    /// the player go on.
    /// </summary>
    CustomizableCharacter MakeCharacter(AssetBundleLoader loader)
    {
        var figure = (loader.getGameObject("CustomizableCharacter") ?? throw new InvalidOperationException("the archive has no figure"))
            .Instantiate(CharHolder.Transform);
        CustomChar?.Object.Destroy();
        CustomChar = figure.Get<CustomizableCharacter>() ?? throw new InvalidOperationException("the archive's figure cannot be dressed");
        CustomChar.Init();
        CustomChar.SkipComposite = true;
        // Hidden until loadEquips has finished, so that the hero is not seen half dressed.
        CustomChar.setActive(false);
        NameText.Text = SessionState.LoginData?.account?.unm ?? "";
        CustomChar.ArmorColor = (userdata?.customization ?? new()).GetArmorColor();
        return CustomChar;
    }

    async Task loadEquips(CustomizableCharacter figure, ComUserData character)
    {
        var worn = character.eqp ?? [];
        // Anything other than "M", including null, counts as "F", since the names of the outfits
        // need one of the two.
        string gender = character.strGender == "M" ? "M" : "F";
        // The head starts loading at once, and weapon, cape and outfit follow without waiting for
        // it.
        var rest = new List<Task> { WearHead(figure, character, gender) };
        if (worn.TryGetValue(EquipSpots.Weapon, out var weapon))
        {
            // Paired weapons have a second object for the other hand, named with the prefix:
            // "Back_Fang" beside "Fang".
            bool isPair = weapon.ItemType is iType.Dagger or iType.Gauntlet;
            rest.Add(Wear(figure, EquipSpots.Weapon, weapon.PrefabName, [weapon.Bundle], (loader, it) =>
                figure.LoadWeapon(weapon.ItemType, it, isPair ? loader.getGameObject("Back_" + weapon.PrefabName) : null)));
        }
        if (character.showCloak && worn.TryGetValue(EquipSpots.Back, out var cape))
            rest.Add(Wear(figure, EquipSpots.Back, "CapeGO", [cape.Bundle], (_, it) => figure.setupBack(it)));
        bool isDressed = await WearOutfit(figure, worn, gender);
        // Awaited even when the outfit failed, because the caller disposes the loaders as soon as
        // this method returns.
        await Task.WhenAll(rest);
        // A figure without any outfit stays hidden, and one destroyed during the waiting must not
        // be touched.
        if (!isDressed || !figure.IsAlive()) return;
        // Done after dressing, so that the attached parts get the holder's layer too.
        Util.SetLayerRecursively(figure.Object, CharHolder.Layer);
        figure.setActive(true);
        figure.SetEyeColors();
    }

    /// <summary>Puts on the armour, or the outfit of the class, or the outfit that new players get.</summary>
    async Task<bool> WearOutfit(CustomizableCharacter figure, Dictionary<EquipSpots, EquipItem> worn, string gender)
    {
        Task<bool> Try(IEnumerable<AssetBundleData?> outfits) =>
            Wear(figure, EquipSpots.Armor, "ArmorBones_" + gender, outfits, (_, it) => figure.LoadArmorSlots(it));
        // The order is the preference: armour hides the class outfit. The list for new players is
        // fetched only if neither can be put on.
        EquipSpots[] spots = [EquipSpots.Armor, EquipSpots.Class];
        return await Try(spots.Where(worn.ContainsKey).Select(spot => worn[spot].Bundle))
            || await Try((await CharCreateHairAndItems.Load()).items.Select(item => item.Bundle));
    }

    async Task WearHead(CustomizableCharacter figure, ComUserData character, string gender)
    {
        Task<bool> Try(IEnumerable<AssetBundleData?> heads) =>
            Wear(figure, EquipSpots.Head, "HelmGO", heads, (_, it) => figure.setupHelm(it));
        var choices = new List<AssetBundleData?> { character.customization?.HairBundle };
        // The helm goes before the hair, so the hair is used only when no helm is shown or the
        // helm fails to load.
        if (character.showHelm && character.eqp?.GetValueOrDefault(EquipSpots.Head) is { } helm) choices.Insert(0, helm.Bundle);
        if (await Try(choices)) return;
        var known = await CharCreateHairAndItems.Load();
        // Last resort: the first hair for this gender that loads. If none does, the figure is
        // still shown.
        await Try(known.hairs.Where(hair => hair.Gender == gender).Select(hair => hair.Bundle));
    }

    /// <summary>Puts on the first of several items that can be loaded; false when there is none.</summary>
    async Task<bool> Wear(CustomizableCharacter figure, EquipSpots slot, string? name, IEnumerable<AssetBundleData?> choices,
        Action<AssetBundleLoader, Template> putOn)
    {
        foreach (var record in choices)
        {
            // Checked for each choice, because the screen may have closed while the previous one
            // was loading.
            if (isClosing || !figure.IsAlive()) return false;
            if (record == null)
            {
                Log.Error($"Slot: {slot} - Bundle is null");
                continue;
            }
            // The entry is about to be overwritten, and nothing else would dispose the old loader.
            loadList.GetValueOrDefault(slot)?.Dispose();
            var loader = loadList[slot] = new(record);
            if (!await loader.LoadAsync()) continue;
            try
            {
                // A missing object or an error while putting it on is logged below and leads to
                // the next choice, just as a failed load does.
                putOn(loader, loader.getGameObject(name) ?? throw new KeyNotFoundException($"{record.Filename} has no {name}"));
                return true;
            }
            catch (Exception error) { Log.Error(error.ToString()); }
        }
        return false;
    }

    void DisposeAllLoaders()
    {
        foreach (var loader in loadList.Values) loader.Dispose();
        loadList.Clear();
    }

    [Bindable]
    public void GoPlay()
    {
        // Set before the change of state, so that the next screen finds it. GoServerSelect differs
        // only in this flag.
        UIServerSelect.AutoLogin = true;
        StateManager.ChangeState("ServerSelect");
    }

    [Bindable]
    public void GoServerSelect()
    {
        UIServerSelect.AutoLogin = false;
        StateManager.ChangeState("ServerSelect");
    }

    [Bindable]
    public void GoBack()
    {
        StateManager.ChangeState("Login");         // first, so that the hero fades with the rest
        Cleanup();
    }

    SceneObject? Open(Template? template, SceneObject? open, float scale)
    {
        // A second click gives back the window that is already open instead of stacking another.
        if (open.IsAlive() || template == null) return open;
        var made = template.Instantiate(SafeArea ?? Transform);
        if (optionTarget != null) made.Transform.WorldPosition = optionTarget.WorldPosition;
        made.Transform.Scale = new(scale, scale, 1);
        return made;
    }

    [Bindable] public void OpenMiniOptions() => miniOptionsInstance = Open(miniOptions, miniOptionsInstance, 1);

    [Bindable]
    public void OpenOptions()
    {
        OptionsInstance = Open(Options, OptionsInstance, 0.9f);
        // Applied at each click, also to a window that was already open.
        OptionsInstance?.Get<UIOptionsManager>()?.SetFrontEndMode();
    }

    [Bindable]
    public void KickstarterClicked()
    {
        if (KickstarterPromoGO != null) KickstarterPromoGO.IsActive = true;
    }

    void Cleanup()
    {
        // Comes first, so that a running Wear stops at its next choice while the rest is taken
        // down.
        isClosing = true;
        StopRoutines();
        Release();
        if (LoadingFlame != null) LoadingFlame.IsActive = false;
        miniOptionsInstance?.Destroy();
        OptionsInstance?.Destroy();
    }

    void Release()
    {
        charLoader?.Dispose();
        // The null makes a waiting LoadCustomCharAsset return before it changes the labels or
        // calls UIManager.Exit.
        charLoader = null;
        DisposeAllLoaders();
        CustomChar = null;
        if (CharHolder.IsAlive()) CharHolder.Transform.ClearChildren();
    }

    /// <summary>
    /// Covers the ways out that do not pass through GoBack, such as GoPlay; after Cleanup it finds
    /// little left to release.
    /// </summary>
    protected override void OnDisabled()
    {
        isClosing = true;
        Release();
    }

    protected override void OnDestroyed()
    {
        DisposeAllLoaders();
        // Another screen may have become the instance in the meantime, and its entry must stay.
        if (instance == this) instance = null;
    }
}
