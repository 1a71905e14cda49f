using CommunityToolkit.Mvvm.Messaging;

namespace Cowbell;

/// <summary>News of a stage: sent by kind and key, heard by whoever listens at that moment.</summary>
public sealed class Messages
{
    private readonly StrongReferenceMessenger messenger = new();
    private readonly Stage stage;

    internal Messages(Stage stage) => this.stage = stage;

    /// <summary>Tells everybody who listens for this kind of news without a key.</summary>
    public void Send<T>(T message) where T : class => Send("", message);

    public void Send<T>(string key, T message) where T : class => messenger.Send(message, key);

    /// <summary>Listens until the component is disabled. The order among listeners is nobody's business.</summary>
    public void Listen<T>(Component who, string key, Action<T> told) where T : class
    {
        if (messenger.IsRegistered<T, string>(who, key)) messenger.Unregister<T, string>(who, key);
        messenger.Register<Component, T, string>(who, key, (listener, message) =>
        {
            // One that was removed while the news is on its way isn't told, and an error stays with the listener who made it.
            if (!listener.Active) return;
            try { told(message); }
            catch (Exception error) { stage.Report(error); }
        });
    }

    internal void Forget(Component who) => messenger.UnregisterAll(who);
}
