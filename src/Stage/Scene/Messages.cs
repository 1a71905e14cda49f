using CommunityToolkit.Mvvm.Messaging;

namespace Cowbell;

/// <summary>News of a stage: sent by kind and key, heard by whoever listens at that moment.</summary>
public sealed class Messages
{
    private readonly StrongReferenceMessenger _messenger = new();
    private readonly Stage _stage;

    internal Messages(Stage stage) => _stage = stage;

    /// <summary>Tells everybody who listens for this kind of news without a key.</summary>
    public void Send<T>(T message) where T : class => Send("", message);

    public void Send<T>(string key, T message) where T : class => _messenger.Send(message, key);

    /// <summary>Listens until the component is disabled. The order among listeners is nobody's business.</summary>
    public void Listen<T>(Component who, string key, Action<T> told) where T : class
    {
        if (_messenger.IsRegistered<T, string>(who, key)) _messenger.Unregister<T, string>(who, key);
        _messenger.Register<Component, T, string>(who, key, (listener, message) =>
        {
            // One that was removed while the news is on its way isn't told, and an error stays with the listener who made it.
            if (!listener.Active) return;
            try { told(message); }
            catch (Exception error) { _stage.Report(error); }
        });
    }

    internal void Forget(Component who) => _messenger.UnregisterAll(who);
}
