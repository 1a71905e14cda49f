using Cowbell.Game.Net;
using Cowbell.Rules.Storage;

namespace Cowbell.Game.Data;

/// <summary>Animals that only a friend's game has. Whoever plays there meets them, so their looks, their cards and all that is defined of them come from there before he goes home.</summary>
internal static class FriendsAnimals
{
    private const string Label = "Animals", Definitions = "written/definitions/characters/";

    /// <param name="progress">Told of the bytes that are there, and of all.</param>
    public static async Task Fetch(Action<long, long> progress, CancellationToken token)
    {
        var animals = CharacterCollection.Instance.Characters;
        // He may have them no more.
        animals.RemoveAll(static animal => !DataInstaller.Instance.StorageObjects.Contains(animal));
        if (Current.Find<IOwnServer>() is not { IsFriends: true }) return;

        var all = await ContentPack.Find(Label, token);
        var strangers = all.Names.Where(static name => name.StartsWith(Definitions, StringComparison.Ordinal)).Select(static name => Path.GetFileNameWithoutExtension(name))
            .Where(name => !animals.Exists(animal => animal.Id == name)).ToHashSet();
        if (strangers.Count == 0) return;

        var pack = all.Take(name => !name.StartsWith(Definitions, StringComparison.Ordinal) && strangers.Contains(Path.GetFileName(name).Split('.', '-')[0]));
        var size = pack.MissingSize;
        await pack.Download(bytes => progress(bytes, size), token);
        pack.Open();
        foreach (var name in strangers)
        {
            var stranger = new CharacterData { Id = name };
            var storage = Current.Get<IStorageApi>();
            await storage.Load(stranger);
            if (await storage.Get(stranger) is { IsSuccessful: false } failure) throw new IOException($"{name}: {failure.ErrorMessage}");
            token.ThrowIfCancellationRequested();
            // One that is broken takes no part there either.
            if (stranger.Cards.Length > 0) animals.Add(stranger);
        }
    }
}
