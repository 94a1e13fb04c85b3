using Everglow.Engine.Core;
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;
using Everglow.Engine.Ui;
using Everglow.Looks;
using Everglow.Toolbox;

namespace Everglow.Client.Tests.Looks;

/// <summary>The colours of a character and their names.</summary>
public sealed class ColorTests : IDisposable
{
    readonly GameRun game = new(null);

    public void Dispose() => game.Dispose();

    [Theory]
    [InlineData("#FF9900", CharColorCategory.Hair, "Orange")]
    [InlineData("#000000", CharColorCategory.Hair, "Black")]            // the palette has #000001
    [InlineData("#FF990000", CharColorCategory.Eyes, "Orange")]         // opacity does not matter
    [InlineData("#202020", CharColorCategory.Skin, "Charcoal")]
    [InlineData("#0000D9", CharColorCategory.Trim, "Dark Blue")]         // equally near to "Blue", which comes later
    [InlineData("#E07820", CharColorCategory.Accessory, "Light Copper")]
    public void A_colour_gets_the_name_of_the_nearest_one(string color, CharColorCategory category, string name) =>
        Assert.Equal(name, UICharColorList.GetColorName(Color.Parse(color), category));

    [Fact]
    public void A_fallback_name_is_used_for_colours_outside_of_the_palette()
    {
        Assert.Equal("Own", UICharColorList.GetColorName(Color.Parse("#123456"), CharColorCategory.Base, "Own"));
        Assert.Equal("Gold", UICharColorList.GetColorName(Color.Parse("#B38F00"), CharColorCategory.Base, "Own"));
    }

    [Theory]
    [InlineData(0, 0.5f, "#FF0000")]
    [InlineData(1, 0.5f, "#FF0000")]
    [InlineData(1 / 6f, 0.5f, "#FFFF00")]
    [InlineData(0.5f, 0.75f, "#80FFFF")]
    [InlineData(0.7f, 0, "#000000")]
    [InlineData(0.7f, 1, "#FFFFFF")]
    public void The_field_of_colours_goes_once_around_and_from_black_to_white(float hue, float light, string color) =>
        Assert.Equal(Color.Parse(color).ToString(), ColorGradient.CreateRGB(hue, light).ToString());

    [Fact]
    public void A_swatch_opens_one_field_and_takes_the_colour_that_is_clicked_there()
    {
        var canvas = new SceneObject("Canvas").Add<Canvas>();
        canvas.Mode = CanvasMode.Overlay;
        ColorPicker Swatch() => Library.Load<Template>("PlayerCustomization/ColorItem")!.Instantiate(canvas.Rect).Add<ColorPicker>();
        var (one, other) = (Swatch(), Swatch());
        game.Do(one.Click);
        game.Do(other.Click);
        Assert.Null(one.Object.Find("ColorGradient(Clone)"));
        game.Do(other.Click);
        Assert.Null(Scenes.First<ColorGradient>());

        int told = 0;
        game.Do(() => one.Init(Color.White, () => told++));
        game.Do(one.Click);
        var field = (UiRect)Scenes.First<ColorGradient>()!.Transform;
        var left = canvas.WorldToScreen(field.ToWorld(new(field.Area.Min.X, field.Area.Center.Y)));
        game.Do(() => UiEvents.Send<IPointerClick>(field.Object, new PointerEvent { Position = left }));
        Assert.Equal(("#FF0000FF", 1), (one.currentColor.ToString(), told));
        Assert.Null(Scenes.First<ColorGradient>());
    }

    [Fact]
    public void The_list_shows_one_category_and_reports_the_chosen_colour()
    {
        var list = Library.Load<Template>("PlayerCustomization/ColorList")!.Instantiate().Get<UICharColorList>()!;
        game.Frames(1);
        Assert.Equal(36, list.container.Children.Count);
        list.currentCategory = CharColorCategory.Trim;
        list.InstantiateColors();
        Assert.Equal(("ColorItem_Trim_1", "ColorItem_Trim_65", 65),
            (list.container.Children[0].Object.Name, list.container.Children[^1].Object.Name, list.container.Children.Count));
        Color? chosen = null;
        list.OnSelectedColor += color => chosen = color;
        list.container.Children[26].Object.Get<Button>()!.Click();
        Assert.Equal(Color.Parse("#FFD700"), chosen);
    }
}
