using System.Security.Cryptography;
using System.Text.Json;
using Microsoft.Data.Sqlite;

namespace Lorvex.Site;

/// <summary>Without an account he still has friends, but no save.</summary>
public sealed record Player(long Pid, string? Account);

/// <summary>Who plays on which machines, and what he has. One file; each call is whole or not at all.</summary>
public sealed class Store : IDisposable
{
    public const int LongestSave = 256 * 1024;

    /// <summary>So that numbers which friends tell each other have as many digits.</summary>
    const int FirstPid = 1001;

    const int HashRounds = 200_000;

    readonly SqliteConnection data;
    readonly Lock one = new();

    public Store(IConfiguration settings)
    {
        data = new SqliteConnection(new SqliteConnectionStringBuilder { DataSource = settings["Data"] ?? "site.db", Pooling = false }
            .ToString());
        data.Open();
        // no transaction may change this
        using (var journal = Command("PRAGMA journal_mode = WAL", [])) journal.ExecuteNonQuery();
        Run($"""
            CREATE TABLE IF NOT EXISTS player (pid INTEGER PRIMARY KEY AUTOINCREMENT, account TEXT UNIQUE COLLATE NOCASE, salt BLOB,
                hash BLOB, save TEXT);
            CREATE TABLE IF NOT EXISTS device (id TEXT PRIMARY KEY, tag TEXT NOT NULL, pid INTEGER NOT NULL);
            CREATE INDEX IF NOT EXISTS tags ON device (tag);
            CREATE TABLE IF NOT EXISTS friend (pid INTEGER, other INTEGER, PRIMARY KEY (pid, other));
            CREATE TABLE IF NOT EXISTS asked (pid INTEGER, other INTEGER, PRIMARY KEY (pid, other));
            INSERT INTO sqlite_sequence SELECT 'player', {FirstPid - 1}
                WHERE NOT EXISTS (SELECT 1 FROM sqlite_sequence WHERE name = 'player');
            """);
    }

    public static bool IsDevice(string device) => device.Length == 32 && device.All(char.IsAsciiLetterOrDigit);

    // ---- players ----

    public Player? Player(string device) => PlayerWhere("id", device);

    public Player? Tagged(string tag) => PlayerWhere("tag", tag);

    Player? PlayerWhere(string column, string value) => Read($"""
        SELECT player.pid, account FROM player JOIN device USING (pid) WHERE device.{column} = $value
        """, static row => new Player(row.GetInt64(0), row.IsDBNull(1) ? null : row.GetString(1)), ("$value", value)).FirstOrDefault();

    /// <summary>Whoever comes for the first time gets a number.</summary>
    public Player Meet(string device)
    {
        lock (one)
        {
            if (Player(device) is { } known) return known;
            Run("INSERT INTO player DEFAULT VALUES; INSERT INTO device VALUES ($id, $tag, last_insert_rowid())",
                ("$id", device), ("$tag", LXTag.Of(device)));
            return Player(device)!;
        }
    }

    /// <summary>This machine is his from now on. A new name makes a new account; a known one needs its password.</summary>
    public bool Link(string device, string name, string password)
    {
        lock (one)
        {
            var known = Read("SELECT pid, salt, hash FROM player WHERE account = $name",
                static row => (Pid: row.GetInt64(0), Salt: (byte[])row[1], Hash: (byte[])row[2]), ("$name", name)).ToList();
            if (known is [var account])
            {
                if (!CryptographicOperations.FixedTimeEquals(Hashed(password, account.Salt), account.Hash)) return false;
                Meet(device);
                Run("UPDATE device SET pid = $pid WHERE id = $id", ("$pid", account.Pid), ("$id", device));
                return true;
            }

            var player = Meet(device);
            // the machine belonged to somebody else: he keeps what he has
            if (player.Account != null)
            {
                Run("INSERT INTO player DEFAULT VALUES; UPDATE device SET pid = last_insert_rowid() WHERE id = $id", ("$id", device));
                player = Player(device)!;
            }
            var salt = RandomNumberGenerator.GetBytes(16);
            Run("UPDATE player SET account = $name, salt = $salt, hash = $hash WHERE pid = $pid",
                ("$name", name), ("$salt", salt), ("$hash", Hashed(password, salt)), ("$pid", player.Pid));
            return true;
        }
    }

    static byte[] Hashed(string password, byte[] salt) =>
        Rfc2898DeriveBytes.Pbkdf2(password, salt, HashRounds, HashAlgorithmName.SHA256, 32);

    // ---- their saves ----

    public string? Load(long pid) => Read("SELECT save FROM player WHERE pid = $pid AND save IS NOT NULL",
        static row => row.GetString(0), ("$pid", pid)).FirstOrDefault();

    /// <summary>Only a whole record replaces the last one.</summary>
    public bool Save(long pid, string save)
    {
        try
        {
            using var record = JsonDocument.Parse(save);
            if (record.RootElement.ValueKind != JsonValueKind.Object || !record.RootElement.TryGetProperty("ints", out var numbers)
                || numbers.ValueKind != JsonValueKind.Object) return false;
        }
        catch (JsonException)
        {
            return false;
        }
        Run("UPDATE player SET save = $save WHERE pid = $pid", ("$save", save), ("$pid", pid));
        return true;
    }

    // ---- friends ----

    public List<long> Friends(long pid) => Others("friend", "other", "pid", pid);

    /// <summary>Who would like to be his friend.</summary>
    public List<long> Asking(long pid) => Others("asked", "pid", "other", pid);

    List<long> Others(string table, string wanted, string known, long pid) =>
        [.. Read($"SELECT {wanted} FROM {table} WHERE {known} = $pid ORDER BY rowid", static row => row.GetInt64(0), ("$pid", pid))];

    public bool Exists(long pid) => Read("SELECT 1 FROM player WHERE pid = $pid", static _ => true, ("$pid", pid)).Any();

    public void Ask(long pid, long other) => Pair("INSERT OR IGNORE INTO asked VALUES ($pid, $other)", pid, other);

    public void Befriend(long pid, long other) => Pair("""
        INSERT OR IGNORE INTO friend VALUES ($pid, $other), ($other, $pid);
        DELETE FROM asked WHERE (pid = $pid AND other = $other) OR (pid = $other AND other = $pid)
        """, pid, other);

    public void Decline(long pid, long other) => Pair("DELETE FROM asked WHERE pid = $other AND other = $pid", pid, other);

    public void Part(long pid, long other) => Pair("""
        DELETE FROM friend WHERE (pid = $pid AND other = $other) OR (pid = $other AND other = $pid)
        """, pid, other);

    void Pair(string sql, long pid, long other) => Run(sql, ("$pid", pid), ("$other", other));

    // ---- SQL ----

    void Run(string sql, params ReadOnlySpan<(string, object)> values)
    {
        lock (one)
        {
            using var whole = data.BeginTransaction();
            using var command = Command(sql, values);
            command.Transaction = whole;
            command.ExecuteNonQuery();
            whole.Commit();
        }
    }

    List<T> Read<T>(string sql, Func<SqliteDataReader, T> read, params ReadOnlySpan<(string, object)> values)
    {
        lock (one)
        {
            using var command = Command(sql, values);
            using var rows = command.ExecuteReader();
            var all = new List<T>();
            while (rows.Read()) all.Add(read(rows));
            return all;
        }
    }

    SqliteCommand Command(string sql, ReadOnlySpan<(string Name, object Value)> values)
    {
        var command = data.CreateCommand();
        command.CommandText = sql;
        foreach (var (name, value) in values) command.Parameters.AddWithValue(name, value);
        return command;
    }

    public void Dispose() => data.Dispose();
}
