#include "backend/BackendStore.h"
#include "engine/base/Text.h"
#include <sqlite3.h>
#include <stdexcept>

namespace tarnwick
{

namespace
{
constexpr const char* storeTables = R"(
PRAGMA journal_mode = WAL;
PRAGMA synchronous = NORMAL;
CREATE TABLE IF NOT EXISTS players (
    id TEXT PRIMARY KEY, secret TEXT NOT NULL UNIQUE, name TEXT NOT NULL DEFAULT '', since INTEGER NOT NULL);
CREATE TABLE IF NOT EXISTS addresses (player TEXT PRIMARY KEY, address TEXT NOT NULL, time INTEGER NOT NULL);
CREATE INDEX IF NOT EXISTS players_of_address ON addresses (address);
CREATE TABLE IF NOT EXISTS sessions (ticket TEXT PRIMARY KEY, player TEXT NOT NULL, expires INTEGER NOT NULL);
CREATE INDEX IF NOT EXISTS sessions_of_player ON sessions (player, expires);
CREATE TABLE IF NOT EXISTS match_tickets (
    ticket TEXT PRIMARY KEY, lobby TEXT NOT NULL, player TEXT NOT NULL, expires INTEGER NOT NULL);
CREATE INDEX IF NOT EXISTS match_tickets_of_player ON match_tickets (player);
CREATE TABLE IF NOT EXISTS user_data (
    player TEXT, key TEXT, value TEXT NOT NULL, public INTEGER NOT NULL, PRIMARY KEY (player, key));
CREATE TABLE IF NOT EXISTS statistics (player TEXT, name TEXT, value INTEGER NOT NULL, PRIMARY KEY (player, name));
CREATE TABLE IF NOT EXISTS counted (report TEXT PRIMARY KEY, time INTEGER NOT NULL);
CREATE TABLE IF NOT EXISTS reports (
    time INTEGER, reason TEXT, description TEXT, sender TEXT, sender_name TEXT, target TEXT, target_name TEXT);
CREATE TABLE IF NOT EXISTS events (time INTEGER, player TEXT, name TEXT, body TEXT);
CREATE INDEX IF NOT EXISTS events_by_time ON events (time);
)";

/// Prefix of public keys in the column "secret". Entries without it are hashes of secrets, from older accounts.
const std::string beforeKey = "key ";
} // namespace

BackendStore::BackendStore(const std::string& file)
{
    if (sqlite3_open(file.c_str(), &_database) != SQLITE_OK)
    {
        const std::string reason = sqlite3_errmsg(_database);
        sqlite3_close(_database);
        throw std::runtime_error(file + ": " + reason);
    }
    sqlite3_busy_timeout(_database, 2000); // an operator may be reading reports
    if (sqlite3_exec(_database, storeTables, nullptr, nullptr, nullptr) != SQLITE_OK)
    {
        const std::string reason = sqlite3_errmsg(_database);
        sqlite3_close(_database);
        throw std::runtime_error(file + ": " + reason);
    }
    // Older databases did not record whether a player has returned, so all their players count as returned.
    if (run("SELECT 1 FROM pragma_table_info('players') WHERE name = 'returned'").empty())
        run("ALTER TABLE players ADD COLUMN returned INTEGER NOT NULL DEFAULT 1");
}

BackendStore::~BackendStore()
{
    for (const auto& [text, statement] : _statements)
        sqlite3_finalize(statement);
    sqlite3_close(_database);
}

void BackendStore::fail() const
{
    throw std::runtime_error(std::string("The database reports an error: ") + sqlite3_errmsg(_database));
}

BackendStore::Rows BackendStore::run(const char* text, const std::vector<Value>& values)
{
    sqlite3_stmt*& statement = _statements[text];
    if (!statement &&
        sqlite3_prepare_v3(_database, text, -1, SQLITE_PREPARE_PERSISTENT, &statement, nullptr) != SQLITE_OK)
        fail();
    struct Reset
    {
        sqlite3_stmt* Statement;
        ~Reset() { sqlite3_reset(Statement), sqlite3_clear_bindings(Statement); }
    } whenDone{statement};

    for (int place = 1; const Value& value : values)
    {
        const std::string* words = std::get_if<std::string>(&value);
        const int result =
            words ? sqlite3_bind_text64(statement, place, words->data(), words->size(), SQLITE_STATIC, SQLITE_UTF8)
                  : sqlite3_bind_int64(statement, place, std::get<int64_t>(value));
        if (result != SQLITE_OK)
            fail();
        ++place;
    }
    Rows rows;
    int result;
    while ((result = sqlite3_step(statement)) == SQLITE_ROW)
    {
        std::vector<std::string>& row = rows.emplace_back();
        for (int column = 0; column < sqlite3_column_count(statement); ++column)
        {
            const auto* bytes = reinterpret_cast<const char*>(sqlite3_column_text(statement, column));
            row.emplace_back(bytes ? bytes : "", sqlite3_column_bytes(statement, column));
        }
    }
    if (result != SQLITE_DONE)
        fail();
    return rows;
}

void BackendStore::together(const std::function<void()>& write)
{
    run("BEGIN");
    try
    {
        write();
        run("COMMIT");
    }
    catch (...)
    {
        sqlite3_exec(_database, "ROLLBACK", nullptr, nullptr, nullptr);
        throw;
    }
}

std::optional<std::string> BackendStore::first(const Rows& rows) const
{
    return rows.empty() ? std::nullopt : std::optional(rows[0][0]);
}

// --- Players and tickets ---

std::optional<std::string> BackendStore::FindPlayer(const std::string& publicKey)
{
    return first(run("SELECT id FROM players WHERE secret = ?", {beforeKey + publicKey}));
}

void BackendStore::AddPlayer(const std::string& player, const std::string& publicKey, int64_t now)
{
    run("INSERT INTO players (id, secret, since, returned) VALUES (?, ?, ?, 0)", {player, beforeKey + publicKey, now});
}

std::optional<BackendStore::OldPlayer> BackendStore::FindOldPlayer(const std::string& beginOfSecretHash)
{
    const Rows rows =
        run("SELECT id, secret FROM players WHERE secret >= ?1 AND secret < ?1 || 'g'", {beginOfSecretHash});
    return rows.empty() ? std::nullopt : std::optional(OldPlayer{rows[0][0], rows[0][1]});
}

void BackendStore::SetKey(const std::string& player, const std::string& publicKey)
{
    run("UPDATE players SET secret = ?2 WHERE id = ?1", {player, beforeKey + publicKey});
}

void BackendStore::NoteReturn(const std::string& player)
{
    run("UPDATE players SET returned = 1 WHERE id = ? AND returned = 0", {player});
}

void BackendStore::SetAddress(const std::string& player, const std::string& address, int64_t now)
{
    run("INSERT OR REPLACE INTO addresses VALUES (?, ?, ?)", {player, address, now});
}

std::vector<std::string> BackendStore::PlayersFrom(const std::string& address, int64_t since)
{
    std::vector<std::string> players;
    for (std::vector<std::string>& row :
         run("SELECT player FROM addresses WHERE address = ? AND time > ?", {address, since}))
        players.push_back(std::move(row[0]));
    return players;
}

void BackendStore::SetDisplayName(const std::string& player, const std::string& name)
{
    run("UPDATE players SET name = ?2 WHERE id = ?1 AND name <> ?2", {player, name});
}

std::string BackendStore::DisplayNameOf(const std::string& player)
{
    return first(run("SELECT name FROM players WHERE id = ?", {player})).value_or("");
}

void BackendStore::AddSession(const std::string& ticketHash, const std::string& player, int64_t expires)
{
    run("INSERT INTO sessions VALUES (?, ?, ?)", {ticketHash, player, expires});
    run("DELETE FROM sessions WHERE player = ?1 AND rowid NOT IN"
        " (SELECT rowid FROM sessions WHERE player = ?1 ORDER BY rowid DESC LIMIT 10)",
        {player});
}

std::optional<std::string> BackendStore::PlayerOfSession(const std::string& ticketHash, int64_t now)
{
    return first(run("SELECT player FROM sessions WHERE ticket = ? AND expires > ?", {ticketHash, now}));
}

void BackendStore::AddMatchTicket(const std::string& ticketHash, const std::string& lobbyID, const std::string& player,
                                  int64_t expires)
{
    run("INSERT INTO match_tickets VALUES (?, ?, ?, ?)", {ticketHash, lobbyID, player, expires});
    run("DELETE FROM match_tickets WHERE player = ?1 AND rowid NOT IN"
        " (SELECT rowid FROM match_tickets WHERE player = ?1 ORDER BY rowid DESC LIMIT 3)",
        {player});
}

std::optional<std::string> BackendStore::TakeMatchTicket(const std::string& ticketHash, const std::string& lobbyID,
                                                         int64_t now)
{
    return first(run("DELETE FROM match_tickets WHERE ticket = ? AND lobby = ? AND expires > ? RETURNING player",
                     {ticketHash, lobbyID, now}));
}

// --- Players' data ---

std::map<std::string, BackendStore::Datum> BackendStore::UserData(const std::string& player)
{
    std::map<std::string, Datum> data;
    for (std::vector<std::string>& row : run("SELECT key, value, public FROM user_data WHERE player = ?", {player}))
        data[row[0]] = {std::move(row[1]), row[2] == "1"};
    return data;
}

void BackendStore::WriteUserData(const std::string& player,
                                 const std::map<std::string, std::optional<std::string>>& values, bool isPublic)
{
    together(
        [&]
        {
            for (const auto& [key, value] : values)
                if (value)
                    run("INSERT OR REPLACE INTO user_data VALUES (?, ?, ?, ?)",
                        {player, key, *value, int64_t(isPublic)});
                else
                    run("DELETE FROM user_data WHERE player = ? AND key = ?", {player, key});
        });
}

int64_t BackendStore::Statistic(const std::string& player, const std::string& name)
{
    const auto value = first(run("SELECT value FROM statistics WHERE player = ? AND name = ?", {player, name}));
    return value ? ToInt64(*value).value_or(0) : 0;
}

void BackendStore::IncreaseStatistic(const std::string& player, const std::string& name, int64_t by,
                                     const std::string& report, int64_t now)
{
    together(
        [&]
        {
            if (!report.empty() &&
                run("INSERT INTO counted VALUES (?, ?) ON CONFLICT DO NOTHING RETURNING report", {report, now}).empty())
                return;
            run("INSERT INTO statistics VALUES (?1, ?2, ?3) ON CONFLICT DO UPDATE SET value = value + ?3",
                {player, name, by});
        });
}

// --- Data for operators ---

void BackendStore::AddReport(const Report& report, int64_t now)
{
    run("INSERT INTO reports VALUES (?, ?, ?, ?, ?, ?, ?)",
        {now, report.Reason, report.Description, report.Sender, report.SenderName, report.Target, report.TargetName});
}

void BackendStore::AddEvent(const std::string& player, const std::string& name, const std::string& body, int64_t now)
{
    run("INSERT INTO events VALUES (?, ?, ?, ?)", {now, player, name, body});
}

void BackendStore::Tidy(int64_t now, const std::function<bool(const std::string&)>& isKept)
{
    constexpr int64_t day = 86'400;
    run("DELETE FROM sessions WHERE expires <= ?", {now});
    run("DELETE FROM match_tickets WHERE expires <= ?", {now});
    run("DELETE FROM addresses WHERE abs(time - ?) >= ?", {now, day}); // the clock may have been set back since
    run("DELETE FROM events WHERE time <= ? AND name NOT LIKE 'Survey%'", {now - 7 * day});
    run("DELETE FROM events WHERE time <= ?", {now - 90 * day});
    run("DELETE FROM counted WHERE time <= ?", {now - 365 * day});
    for (const std::vector<std::string>& row :
         run("SELECT id FROM players WHERE returned = 0 AND since <= ? AND id NOT IN (SELECT player FROM statistics"
             " UNION SELECT player FROM user_data UNION SELECT sender FROM reports UNION SELECT target FROM reports)",
             {now - 30 * day}))
        if (!isKept(row[0]))
            run("DELETE FROM players WHERE id = ?", {row[0]});
}

} // namespace tarnwick
