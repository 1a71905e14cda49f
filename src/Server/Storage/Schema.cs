namespace Cowbell.Server.Storage;

/// <summary>How the players' file has grown. A step is added at the end and never changed: files of all ages are out there, and each is brought up to date when it opens.</summary>
internal static class Schema
{
    private static readonly string[] _steps =
    [
        // The first files had these tables already, but no number.
        """
        create table if not exists player(id integer primary key, device blob not null unique, banned integer not null default 0, record text not null);
        create table if not exists wallet(player integer not null, item text not null, amount integer not null, primary key(player, item)) without rowid;
        create table if not exists ledger(player integer not null, at integer not null, cause text not null, item text not null, change integer not null);
        create index if not exists ledger_player on ledger(player);
        create table if not exists operation(player integer not null, id blob not null, reply text not null, primary key(player, id)) without rowid;
        create table if not exists notification(player integer not null, id text not null, code integer not null, content text not null, primary key(player, id));
        create table if not exists secret(name text primary key, value blob not null);
        """,

        // What is due by the clock, and how far it is with the players.
        """
        create table agenda(name text primary key, at integer not null, upto integer not null default 0) without rowid;
        """,

        // Replies are kept for some time only. Those that are here already count from now on.
        """
        alter table operation add column at integer not null default 0;
        update operation set at = unixepoch();
        create index operation_at on operation(at);
        """,

        // What lists show of a player, and how many have how much power, in steps of 256. Whoever is here already enters when this is first due: now.
        """
        create table face(player integer primary key, user text not null, collection integer not null, team integer not null);
        create index face_collection on face(collection desc, player);
        create index face_team on face(team desc, player);
        create table tally(kind text not null, step integer not null, players integer not null, primary key(kind, step)) without rowid;
        create trigger face_comes after insert on face begin
            insert into tally values('collection', new.collection >> 8, 1), ('team', new.team >> 8, 1) on conflict do update set players = players + 1;
        end;
        create trigger face_goes after delete on face begin
            update tally set players = players - 1 where (kind = 'collection' and step = old.collection >> 8) or (kind = 'team' and step = old.team >> 8);
        end;
        create trigger face_changes after update of collection, team on face begin
            update tally set players = players - 1 where (kind = 'collection' and step = old.collection >> 8) or (kind = 'team' and step = old.team >> 8);
            insert into tally values('collection', new.collection >> 8, 1), ('team', new.team >> 8, 1) on conflict do update set players = players + 1;
        end;
        create trigger player_banned after update of banned on player when new.banned begin delete from face where player = new.id; end;
        insert into agenda(name, at) values('faces', unixepoch());
        """,

        // Letters, those to everybody for player 0, and who has opened which. A number never comes back.
        """
        create table letter(id integer primary key autoincrement, player integer not null, expires integer not null, content text not null);
        create index letter_player on letter(player, id);
        create index letter_expires on letter(expires);
        create table opened(player integer not null, letter integer not null, read integer not null, claimed integer not null, primary key(player, letter)) without rowid;
        create index opened_letter on opened(letter);
        """,

        // Points in tournaments, and the place once it is over.
        """
        create table score(player integer not null, event text not null, board integer not null, points integer not null, at integer not null,
            claimed text not null default '[]', place integer, primary key(player, event)) without rowid;
        create index score_board on score(event, board, points desc, at, player);
        create index score_at on score(at);
        """,

        // The arena's ladder: who holds which place. Those below 0 are the computer's; one of them comes for whoever leaves. And who fights whom until when.
        """
        create table seat(rank integer primary key, holder integer not null unique);
        with recursive place(n) as (select 1 union all select n + 1 from place where n < 60) insert into seat select n, -n from place;
        create table attack(attacker integer primary key, defender integer not null, until integer not null);
        create index attack_defender on attack(defender, until);
        alter table face add column defense integer not null default 0;
        create trigger seat_left after delete on player begin
            update seat set holder = -(min(rank, 60) + 60 * ((59 - (select min(holder) from seat)) / 60)) where holder = old.id;
            delete from attack where attacker = old.id;
        end;
        create trigger seat_lost after update of banned on player when new.banned begin
            update seat set holder = -(min(rank, 60) + 60 * ((59 - (select min(holder) from seat)) / 60)) where holder = new.id;
        end;
        """,

        // The computer's are ranked among the players: they enter now.
        """
        update agenda set at = unixepoch(), upto = 0 where name = 'faces';
        """,

        // How far each midnight has been served: a clock that is set back comes to it again.
        """
        create table served(name text not null, at integer not null, upto integer not null, primary key(name, at)) without rowid;
        insert into served select name, at, upto from agenda;
        """,

        // Answers one behind the other. Inside of the key's own tree each took most of a page, and every call went through seven of them.
        """
        alter table operation rename to operation_before;
        drop index operation_at;
        create table operation(player integer not null, id blob not null, reply text not null, at integer not null, primary key(player, id));
        insert into operation select player, id, reply, at from operation_before order by at;
        drop table operation_before;
        create index operation_at on operation(at);
        """,
    ];

    private const string Columns = "select t.name || '.' || c.name from sqlite_schema t, pragma_table_info(t.name) c where t.type = 'table'";

    /// <summary>Removes a player and everything of his: whatever table has a column `player` keeps nothing of him.</summary>
    public static void DeletePlayer(Database database, long? key)
    {
        foreach (var table in database.All("select t.name from sqlite_schema t, pragma_table_info(t.name) c where t.type = 'table' and c.name = 'player'", static row => row.GetString(0)))
            database.Run($"delete from {table} where player = ?1", key);
        database.Run("delete from player where id = ?1", key);
    }

    /// <summary>All steps that are missing, or none: a file that turns out to be somebody else's stays as it was.</summary>
    /// <exception cref="InvalidDataException">It isn't the players' file.</exception>
    /// <exception cref="NotSupportedException">A newer game has played with it.</exception>
    public static void BringUpToDate(Database database)
    {
        var version = database.Number("pragma user_version");
        // Others number their files too.
        if (database.Number("select exists(select 1 from sqlite_schema) and not exists(select 1 from sqlite_schema where name = 'player')") != 0)
            throw new InvalidDataException("the tables of another program");
        if (version > _steps.Length) throw new NotSupportedException($"version {version}, but this game only knows {_steps.Length}. A newer one has played here.");
        database.Run("begin immediate");
        Grow(database, version);
        if (Missing(database) is { } column) throw new InvalidDataException($"no {column}. Another program has written here.");
        database.Run("commit");
    }

    private static void Grow(Database database, long version)
    {
        if (version == _steps.Length) return;
        foreach (var step in _steps.Skip((int)version)) database.Run(step);
        database.Run($"pragma user_version = {_steps.Length}");
    }

    private static string? Missing(Database database)
    {
        using var expected = Database.Open();
        Grow(expected, 0);
        return expected.All(Columns, row => row.GetString(0)).Except(database.All(Columns, row => row.GetString(0))).FirstOrDefault();
    }
}
