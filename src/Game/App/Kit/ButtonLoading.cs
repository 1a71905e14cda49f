namespace Cowbell.Game.App.Kit;

/// <summary>Shows on a button that what it asked for is on its way.</summary>
public static class ButtonLoading
{
    private const string Mark = "loading";

    /// <summary>Takes the button from the player until the result is disposed: `using var busy = _btnBuy.ShowLoading();`</summary>
    public static IDisposable ShowLoading(this Button button)
    {
        var mark = new SceneObject(Mark, button.Object);
        mark.Add(new Image { Art = new ArtName("icons/marks/clock"), Width = 64, Height = 64, Y = -5 });
        mark.Add<RotatingSceneObject>().Speed = 180;
        return new Loading(button, mark);
    }

    private sealed class Loading : IDisposable
    {
        private readonly Button _button;
        private readonly SceneObject _mark;
        private readonly SceneObject[] _hidden;

        public Loading(Button button, SceneObject mark)
        {
            (_button, _mark) = (button, mark);
            _hidden = [.. button.Object.Children.Where(child => child != mark && child.Shown)];
            Show(false);
        }

        public void Dispose()
        {
            if (!_mark.Alive()) return;
            _mark.Destroy();
            if (_button.Alive()) Show(true);
        }

        private void Show(bool content)
        {
            _button.Usable = content;
            foreach (var part in _hidden)
                if (part.Alive()) part.Shown = content;
        }
    }
}
