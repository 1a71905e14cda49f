using System.Text;
using Cowbell.Rules.Json;
using Cowbell.Rules.Texts;

namespace Cowbell.Rules.Content;

/// <summary>The folder `content`, read: the catalogue that both sides play by, and the texts.</summary>
public sealed class GameContent
{
    private readonly List<ContentFault> _readingFaults = [];
    private readonly Dictionary<DefinitionObject, string> _files = [];
    private readonly Dictionary<StringTableStorage, (string Own, string Spoken)> _tables = [];
    private bool _hasAllTables = true;

    private GameContent(string root, Language language)
    {
        Root = root;
        Language = language;
        List<DefinitionFile> files =
        [
            .. Catalogue.Definitions.Where(static definition => definition is not StringTableStorage)
                .Select(definition => new DefinitionFile($"definitions/{definition.ObjectName}.json", definition)),
            .. FilesOf<CharacterData>("characters"), .. FilesOf<ElixirData>("elixirs"),
        ];
        // Side by side, for the program starts with this: the first record of a kind takes longer than all others.
        var reading = Task.Run(() => Parallel.ForEach(files, file => file.Read(root)));
        DynamicTable = ReadTexts(Catalogue.DynamicTexts, "dynamic.csv", "dialogs.csv");
        StaticTable = ReadTexts(Catalogue.StaticTexts, "static.csv");
        Texts.LoadStringTable(DynamicTable);
        reading.GetAwaiter().GetResult();
        foreach (var file in files)
        {
            _files[file.Definition] = file.Name;
            _readingFaults.AddRange(file.Faults);
        }
        Catalogue.Characters.Characters = [.. files.Where(file => file.IsRead).Select(file => file.Definition).OfType<CharacterData>()];
        Catalogue.Elixirs.Elixirs = [.. files.Where(file => file.IsRead).Select(file => file.Definition).OfType<ElixirData>()];
    }

    /// <summary>The door for whoever plays by it: what is broken stays out, and its level closed.</summary>
    public static GameContent Open(string root, Language language = Language.Persian)
    {
        var content = new GameContent(root, language);
        content.RefuseBroken();
        return content;
    }

    /// <summary>Reads it with all that is broken in it, for whoever looks for that. What can't be read is noted and left out.</summary>
    public static GameContent Read(string root, Language language = Language.Persian) => new(root, language);

    public string Root { get; }

    /// <summary>Where the build has put what it made of it, with the list `catalog.txt`; null where nobody has said so.</summary>
    public string? Baked { get; set; }

    public Language Language { get; }
    public Catalogue Catalogue { get; } = new();
    public DynamicTexts Texts { get; } = new();

    /// <summary>Makes the dice by which prizes and opponents are drawn. Whoever wants the same luck again brings his own.</summary>
    public Func<Core.Random> NewDice { get; set; } = static () => new Core.Random();

    /// <summary>Names a battle whose luck follows from its name.</summary>
    public Func<Guid> NewName { get; set; } = Guid.NewGuid;

    /// <summary>The texts that the game composes while it runs.</summary>
    public Dictionary<string, string> DynamicTable { get; }

    /// <summary>The labels of the screens.</summary>
    public Dictionary<string, string> StaticTable { get; }

    /// <summary>A label's words; null where nobody wrote them.</summary>
    public string? GetLabel(string key) => StaticTable.GetValueOrDefault(key) ?? (_hasAllTables ? null : key);

    /// <summary>Speaks with the words that the server has sent. Whatever it doesn't say keeps the game's own wording.</summary>
    /// <returns>False where those are the words already.</returns>
    public bool Speak(StringTableStorage texts)
    {
        var (own, spoken) = _tables[texts];
        if (texts.Data == spoken) return false;
        _tables[texts] = (own, texts.Data);
        var table = texts == Catalogue.StaticTexts ? StaticTable : DynamicTable;
        table.Clear();
        Lay(own);
        Lay(texts.Data);
        return true;

        void Lay(string data)
        {
            var rows = CsvReader.Read(data) ?? [];
            var column = rows.Count < 2 ? -1 : rows[0].IndexOf(Language.GetColumn());
            if (column < 1) return;
            foreach (var row in rows.Skip(1))
                if (row.Count > column && row[column].Length > 0) table[row[0]] = row[column];
        }
    }

    /// <summary>What stays out of the game although it could be read, and why.</summary>
    public IReadOnlyList<ContentFault> Refused { get; private set; } = [];

    /// <summary>What was wrong already while reading.</summary>
    public IReadOnlyList<ContentFault> ReadingFaults => _readingFaults;

    /// <summary>The file in which a definition stands.</summary>
    public string FileOf(DefinitionObject definition) => _files[definition];

    /// <summary>Whether a file of definitions is among those that are read.</summary>
    public bool Reads(string file) => _files.ContainsValue(file);

    /// <summary>Whether nobody wrote a text. Where a whole table can't be read, that is the fault, and not each of its texts.</summary>
    public bool LacksText(string? key) => _hasAllTables && !Texts.IsValidKey(key);

    /// <summary>What there is of a text that is lacking: perhaps it stands in the other table.</summary>
    public string? FindMisplaced(string key) => StaticTable.ContainsKey(key) ? "it in static.csv, where labels stand, and not in dynamic.csv" : null;

    /// <summary>Every record in all definitions, for questions that hold wherever such a record stands.</summary>
    internal IReadOnlyList<FoundRecord> Records { get; private set; } = [];

    /// <summary>Every record of a kind with the file and the place where it stands; only while questions are asked.</summary>
    public IEnumerable<(T Record, string File, string Path)> FindRecords<T>() where T : class =>
        FindRecords(typeof(T)).Select(static found => ((T)found.Record, found.File, found.Path));

    internal IEnumerable<(object Record, string File, string Path)> FindRecords(Type kind) =>
        Records.Where(found => kind.IsInstanceOfType(found.Record)).Select(static found => (found.Record, found.File, found.Path))
            .Concat(_files.Keys.Where(kind.IsInstanceOfType).Select(definition => ((object)definition, FileOf(definition), "Id")));

    /// <summary>Asks all questions. The catalogue answers for itself meanwhile.</summary>
    public List<ContentFault> Check(IEnumerable<ContentCheck> checks)
    {
        Records = [.. Catalogue.Definitions.Concat(Catalogue.Characters.Characters).Concat(Catalogue.Elixirs.Elixirs)
            .SelectMany(definition => RecordWalk.Through(definition, FileOf(definition)))];
        using var catalogue = Current.Enter(Catalogue);
        using var texts = Current.Enter(Texts);
        List<ContentFault> faults = [.. checks.SelectMany(check => check.Find(this))];
        Records = [];
        return faults;
    }

    /// <summary>Keeps every broken record out of the game. Others may have counted on it, so they are asked again; the rest goes on.</summary>
    internal void RefuseBroken()
    {
        var refused = new Dictionary<string, ContentFault>();
        while (Check(DefinitionChecks.All).FindAll(fault => fault.Refuse is not null && refused.TryAdd(fault.ToString(), fault)) is { Count: > 0 } broken)
            foreach (var fault in broken) fault.Refuse!();
        Refused = [.. refused.Values];
        // These say something else now than their files do.
        foreach (var (definition, _) in _files.Where(file => Refused.Any(fault => fault.File == file.Value))) definition.Version = Fingerprint.VersionOf(Serialization.Serialize(definition));
    }

    private IEnumerable<DefinitionFile> FilesOf<T>(string folder) where T : DefinitionObject, new()
    {
        var path = Path.Combine(Root, "definitions", folder);
        return !Directory.Exists(path) ? [] : Directory.EnumerateFiles(path, "*.json").Order(StringComparer.Ordinal)
            .Select(file => new DefinitionFile($"definitions/{folder}/{Path.GetFileName(file)}", new T()));
    }

    /// <summary>Reads a table in the language that is played, and writes it down in all of them for those who play here.</summary>
    private Dictionary<string, string> ReadTexts(StringTableStorage whole, params string[] files)
    {
        var table = new Dictionary<string, string>();
        var languages = Enum.GetValues<Language>();
        var written = new StringBuilder("key");
        foreach (var language in languages) written.Append(',').Append(language.GetColumn());
        written.Append('\n');
        _files[whole] = $"texts/{files[0]}";
        foreach (var file in files)
        {
            var name = $"texts/{file}";
            // A row is a line. So a quotation mark that is missing spoils its own row, and all others are read as they are.
            var lines = File.ReadAllLines(Path.Combine(Root, name));
            var head = CsvReader.Read(lines.FirstOrDefault())?[0] ?? [];
            var column = head.IndexOf(Language.GetMetadata().Name);
            if (column < 1)
            {
                _readingFaults.Add(new ContentFault(name, null, "header", $"a column {Language.GetMetadata().Name}", string.Join(",", head)));
                _hasAllTables = false;
                continue;
            }
            var columns = Array.ConvertAll(languages, language => head.IndexOf(language.GetMetadata().Name));
            for (var i = 1; i < lines.Length; i++)
            {
                var row = CsvReader.Read(lines[i] + "\n")![0];
                var place = $"{name}({i + 1})";
                var isWhole = lines[i].Count(static letter => letter == '"') % 2 == 0;
                if (!isWhole) _readingFaults.Add(new ContentFault(place, row[0], "row", "an end to each quotation", "a quotation mark without another"));
                else if (row.Count != head.Count) _readingFaults.Add(new ContentFault(place, row[0], "row", $"{head.Count} columns", $"{row.Count}"));
                else if (row[column].Length == 0) _readingFaults.Add(new ContentFault(place, row[0], head[column], "a text", null));
                if (!table.TryAdd(row[0], row.Count > column && row[column].Length > 0 ? row[column] : row[0]))
                {
                    _readingFaults.Add(new ContentFault(place, row[0], "key", "a key that stands once", "a second one"));
                    continue;
                }
                written.Append(row[0]);
                foreach (var at in columns) written.Append(",\"").Append((at < 0 ? null : row.ElementAtOrDefault(at))?.Replace("\"", "\"\"", StringComparison.Ordinal)).Append('"');
                written.Append('\n');
            }
        }
        whole.Data = $"{written}";
        whole.Version = Fingerprint.VersionOf(whole.Data);
        _tables[whole] = (whole.Data, whole.Data);
        return table;
    }
}
