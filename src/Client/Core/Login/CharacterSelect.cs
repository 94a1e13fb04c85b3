/*
 * Runs the screen between sign-in and server choice. OnEnabled fills the labels from
 * SessionState.LoginData, picks a server and starts loading the figure's archive. MakeCharacter
 * builds the figure from it, loadEquips starts a loader for each shown slot, and checkLoader
 * dresses the figure when all are done. The loader screen opened at the start is closed by
 * checkLoader or HandleFigureError. isClosing keeps late callbacks off a closed screen, and
 * equipsLoaded keeps the figure from being dressed twice.
 */
using Everglow.Core.States;
using Everglow.Engine.Graphics;
using Everglow.Engine.Text;
using Everglow.Entities.Avatars;
using Everglow.Ui.Settings;
using Everglow.Ui.Options;
using Everglow.Ui.Windows;

namespace Everglow.Core;

/// <summary>Shows the account's character, and the ways on and back.</summary>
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
    /// Loaders of the equipment in flight, by slot; emptied once the figure is dressed or the
    /// screen lets go of it.
    /// </summary>
    readonly Dictionary<EquipSpots, AssetBundleLoader> loadList = [];
    ComUserData? userdata;
    CustomizableCharacter? CustomChar;
    AssetBundleLoader? charLoader;
    Routine? charProgress;
    SceneObject? miniOptionsInstance, OptionsInstance;
    bool equipsLoaded, isClosing;

    protected override void OnEnabled()
    {
        (instance, isClosing) = (this, false);
        var login = SessionState.LoginData;
        // Only the first character is shown. Null covers a missing login, account or list as well
        // as an empty list.
        userdata = login?.account?.chars?.FirstOrDefault();
        if (userdata == null)
        {
            // An account without a character: the way back stays open.
            UIManager.Exit();
            (NameText.Text, InfoText.Text, LevelCircleText.Text) = (login?.account?.unm ?? "", "No character yet", "-");
            if (LoadingFlame != null) LoadingFlame.IsActive = false;
            ShowPurse(login?.account);
            SelectServer();
            return;
        }
        UILoader.LoadingProgressMsg = "Loading Character";
        UIManager.ChangeState("Loader");
        if (LoadingFlame != null) LoadingFlame.IsActive = true;
        NameText.Text = "";
        if (GuildText != null) GuildText.Text = "";
        var worn = userdata.eqp?.GetValueOrDefault(EquipSpots.Class);
        InfoText.Text = worn?.Bundle?.Name ?? "";
        // Without a class item the loader screen closes at once: there is no figure yet, so
        // checkLoader goes straight to Exit.
        if (worn == null) checkLoader();
        LevelCircleText.Text = string.Create(CultureInfo.InvariantCulture, $"{userdata.mobileLevel} (Everglow)   {userdata.intLevel} (Olderun)");
        var account = login!.account!;
        if (account.iUpgDays > 0)
        {
            // Keeps what stands before the first T of the timestamp, which is the day without the
            // time. A null date leaves the label text alone.
            if (MemberText != null) MemberText.Text = "Active Until " + account.dUpgExp?.Split('T')[0];
            if (MemberGO != null) MemberGO.IsActive = false;
            if (NonMemberGO != null) NonMemberGO.IsActive = false;
        }
        SelectServer();
        CharHolder.Transform.ClearChildren();
        ShowPurse(account);
        LoadCustomCharAsset();
        if (KickstarterPromoGO != null) KickstarterPromoGO.IsActive = false;
    }

    void ShowPurse(Account? account)
    {
        GoldText.Text = (account?.iGold ?? 0).ToString(CultureInfo.InvariantCulture);
        CoinText.Text = (account?.iCoins ?? 0).ToString(CultureInfo.InvariantCulture);
    }

    void SelectServer()
    {
        var servers = SessionState.LoginData?.servers ?? [];
        string last = SettingsManager.ServerName;
        // The first server whose name contains the remembered one wins, with case respected: "Oak"
        // finds "Oak West" but not "oak". Otherwise the first server is taken, or null from an
        // empty list.
        var chosen = servers.Find(server => server.Name?.Contains(last, StringComparison.Ordinal) == true) ?? servers.FirstOrDefault();
        UIServerSelect.selectedServer = chosen;
        ServerText.Text = chosen?.Name ?? "No servers available";
    }

    /// <summary>
    /// Loaders of an earlier round are disposed before the new one starts, so that they do not pile
    /// up when the screen opens again.
    /// </summary>
    void LoadCustomCharAsset()
    {
        equipsLoaded = false;
        DisposeAllLoaders();
        charLoader?.Dispose();
        charLoader = new(SessionState.LoginData?.bundles?.Values.FirstOrDefault());
        if (charLoader.FullUrl == null)
        {
            // Load is never reached on this path, so the error handler is called by hand; it also
            // closes the loader screen.
            HandleFigureError("the sign-in names no archive");
            return;
        }
        // The handlers are attached before Load, so that a load which ends at once is heard too.
        charLoader.onComplete += MakeCharacter;
        charLoader.onError += HandleFigureError;
        charProgress?.Stop();
        charProgress = Run(CharLoadProgress(charLoader));
        charLoader.Load();
    }

    /// <summary>Who cannot be shown can still play.</summary>
    void HandleFigureError(string error)
    {
        Log.Error("Error loading CustomizableCharacter: " + error);
        // The error is logged in any case, but a closed or destroyed screen is left untouched.
        if (isClosing || !this.IsAlive()) return;
        NameText.Text = SessionState.LoginData?.account?.unm ?? "";
        if (LoadingFlame != null) LoadingFlame.IsActive = false;
        UIManager.Exit();
    }

    /// <summary>
    /// Reports progress to the loader screen once a frame. It ends when the loader is done, or is
    /// stopped by Cleanup or by the next LoadCustomCharAsset.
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
    /// Every way out disposes the archive's loader, the early return included. A failure goes to
    /// HandleFigureError, which leaves the player able to go on.
    /// </summary>
    void MakeCharacter(AssetBundleLoader loader)
    {
        try
        {
            if (isClosing || !this.IsAlive()) return;
            var figure = (loader.getGameObject("CustomizableCharacter") ?? throw new InvalidOperationException("the archive has no figure")).Instantiate(CharHolder.Transform);
            // The earlier figure goes only after the new one was made, so an archive without a
            // figure does not remove it.
            CustomChar?.Object.Destroy();
            CustomChar = figure.Get<CustomizableCharacter>()!;
            CustomChar.Init();
            CustomChar.SkipComposite = true;
            // Stays hidden until Dress has put everything on and shows it.
            CustomChar.setActive(false);
            NameText.Text = SessionState.LoginData?.account?.unm ?? "";
            if (userdata?.customization is { } look) CustomChar.ArmorColor = look.GetArmorColor();
            loadEquips();
        }
        catch (Exception error) { HandleFigureError(error.Message); }
        finally { loader.Dispose(); }
    }

    void loadEquips()
    {
        var worn = userdata!.eqp ?? [];
        foreach (var (spot, item) in worn)
            switch (spot)
            {
                case EquipSpots.Weapon: loadBundle(EquipSpots.Weapon, item.Bundle); break;
                case EquipSpots.Back when userdata.showCloak: loadBundle(EquipSpots.Back, item.Bundle); break;
                // The class outfit fills the armour slot only when no armour is worn; with both
                // worn, just the armour is loaded, whichever comes first in the table.
                case EquipSpots.Class when !worn.ContainsKey(EquipSpots.Armor): loadBundle(EquipSpots.Armor, item.Bundle); break;
                case EquipSpots.Armor: loadBundle(EquipSpots.Armor, item.Bundle); break;
            }
        // The head slot gets the helm if it is worn and shown, otherwise the hair: a worn helm
        // with showHelm off loads HairBundle.
        loadBundle(EquipSpots.Head, userdata.showHelm && worn.TryGetValue(EquipSpots.Head, out var helm) ? helm.Bundle : userdata.customization?.HairBundle);
        // If no loader was started, no callback would follow, so the check is also made here.
        checkLoader();
    }

    void loadBundle(EquipSpots slot, AssetBundleData? record)
    {
        // A slot without a record gets no loader, so checkLoader does not wait for it.
        if (record == null)
        {
            Log.Error($"Slot: {slot} - Bundle is null");
            return;
        }
        // Entered in loadList before Load, so that checkLoader counts it as pending.
        var loader = loadList[slot] = new(record);
        loader.onComplete += _ => CheckUnlessClosing();
        // An error leads to the same check as a success; isDone alone decides whether the wait is
        // over.
        loader.onError += _ => CheckUnlessClosing();
        loader.Load();
    }

    /// <summary>
    /// Loaders can call back after the screen has closed or died; such calls end here.
    /// </summary>
    void CheckUnlessClosing()
    {
        if (!isClosing && this.IsAlive()) checkLoader();
    }

    /// <summary>
    /// Returns while any loader is still busy; the callback of a later one tries again. Without
    /// equipment or a figure there is nothing to wait for, and only the loader screen is closed.
    /// </summary>
    void checkLoader()
    {
        if (equipsLoaded) return;
        if (userdata?.eqp != null && CustomChar != null)
        {
            if (!loadList.Values.All(loader => loader.isDone)) return;
            // If dressing fails, the error is logged, the loaders are still disposed and the
            // loader screen still closes.
            try { Dress(CustomChar, userdata); }
            catch (Exception error) { Log.Error(error.ToString()); }
            finally { DisposeAllLoaders(); }
        }
        UIManager.Exit();
    }

    void Dress(CustomizableCharacter figure, ComUserData character)
    {
        // The armour object is looked up by gender: strGender "M" asks for "ArmorBones_M". A slot
        // without a loader passes null.
        figure.LoadArmorSlots(loadList.GetValueOrDefault(EquipSpots.Armor)?.getGameObject("ArmorBones_" + character.strGender));
        // Set before the remaining steps, so a failure in one of them is not followed by another
        // try.
        equipsLoaded = true;
        figure.setupHelm(loadList.GetValueOrDefault(EquipSpots.Head)?.getGameObject("HelmGO"));
        if (loadList.TryGetValue(EquipSpots.Weapon, out var weapons))
        {
            var weapon = character.eqp![EquipSpots.Weapon];
            // Daggers and gauntlets take a second object from the same archive, named "Back_" plus
            // the prefab name; other types pass null.
            figure.LoadWeapon(weapon.ItemType, weapons.getGameObject(weapon.PrefabName), weapon.ItemType is iType.Dagger or iType.Gauntlet ? weapons.getGameObject("Back_" + weapon.PrefabName) : null);
        }
        if (loadList.TryGetValue(EquipSpots.Back, out var cape)) figure.setupBack(cape.getGameObject("CapeGO"));
        if (LoadingFlame != null) LoadingFlame.IsActive = false;
        // Comes after all parts are attached, so that they get the holder's layer too.
        Util.Util.SetLayerRecursively(figure.Object, CharHolder.Layer);
        figure.setActive(true);
        figure.SetEyeColors();
    }

    void DisposeAllLoaders()
    {
        foreach (var loader in loadList.Values) loader.Dispose();
        // With the list emptied, a second call finds nothing to dispose.
        loadList.Clear();
    }

    /// <summary>
    /// Leads to the same state as GoServerSelect. Only the static AutoLogin tells the two apart, so
    /// it is set before the state changes.
    /// </summary>
    [Bindable]
    public void GoPlay()
    {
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
        Cleanup();
        StateManager.ChangeState("Login");
    }

    /// <summary>
    /// Returns the window that is still open, so a second press makes no copy. Without a template
    /// it returns what it was given, which may be null.
    /// </summary>
    SceneObject? Open(Template? template, SceneObject? open, float scale)
    {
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
        // Repeated on each press, also for a window that was already open.
        OptionsInstance?.Get<UIOptionsManager>()?.SetFrontEndMode();
    }


    [Bindable]
    public void KickstarterClicked()
    {
        if (KickstarterPromoGO != null) KickstarterPromoGO.IsActive = true;
    }

    /// <summary>
    /// Does more than OnDisabled: it also stops the routines and destroys both option windows,
    /// which may hang under SafeArea rather than under this object.
    /// </summary>
    void Cleanup()
    {
        isClosing = true;
        StopRoutines();
        Release();
        if (LoadingFlame != null) LoadingFlame.IsActive = false;
        miniOptionsInstance?.Destroy();
        OptionsInstance?.Destroy();
    }

    /// <summary>
    /// Can run twice on one way out, from Cleanup and then OnDisabled; the second run finds no
    /// loaders left. CharHolder is checked because it may be destroyed before this component.
    /// </summary>
    void Release()
    {
        charLoader?.Dispose();
        charLoader = null;
        DisposeAllLoaders();
        equipsLoaded = false;
        CustomChar = null;
        if (CharHolder.IsAlive()) CharHolder.Transform.ClearChildren();
    }

    protected override void OnDisabled()
    {
        // Set before Release, so that a callback set off by disposing a loader is ignored.
        isClosing = true;
        Release();
    }

    protected override void OnDestroyed()
    {
        DisposeAllLoaders();
        // Cleared only if it still points here, so that a newer screen keeps its place.
        if (instance == this) instance = null;
    }
}
