#pragma once
#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <variant>
#include <vector>

struct sqlite3;
struct sqlite3_stmt;

namespace tarnwick
{

/// Stores the backend's data in a database file. Everything that a call has written survives the end of the process.
/// Secrets are only stored as hashes. Times are in seconds since 1970. Errors are thrown as std::runtime_error.
class BackendStore
{
public:
    explicit BackendStore(const std::string& file);
    ~BackendStore();
    BackendStore(const BackendStore&) = delete;

    // Players and their login tickets.
    std::optional<std::string> FindPlayer(const std::string& publicKey);
    void AddPlayer(const std::string& player, const std::string& publicKey, int64_t now);
    /// An account that is older than the public keys.
    struct OldPlayer
    {
        std::string Id, SecretHash;
    };
    std::optional<OldPlayer> FindOldPlayer(const std::string& beginOfSecretHash);
    void SetKey(const std::string& player, const std::string& publicKey);
    /// Records that the player has logged in again.
    void NoteReturn(const std::string& player);
    /// Stores where the player was last seen. `address` is a hash.
    void SetAddress(const std::string& player, const std::string& address, int64_t now);
    std::vector<std::string> PlayersFrom(const std::string& address, int64_t since);
    void SetDisplayName(const std::string& player, const std::string& name);
    std::string DisplayNameOf(const std::string& player);
    /// Only the latest ten sessions of each player are kept.
    void AddSession(const std::string& ticketHash, const std::string& player, int64_t expires);
    std::optional<std::string> PlayerOfSession(const std::string& ticketHash, int64_t now);

    // Tickets with which a player can join a game. Each is valid for one player and one game, once. Only the latest
    // three of each player are kept.
    void AddMatchTicket(const std::string& ticketHash, const std::string& lobbyID, const std::string& player,
                        int64_t expires);
    std::optional<std::string> TakeMatchTicket(const std::string& ticketHash, const std::string& lobbyID, int64_t now);

    // Players' data.
    struct Datum
    {
        std::string Value;
        bool IsPublic = false;
    };
    std::map<std::string, Datum> UserData(const std::string& player);
    /// Writes either all values or none of them. A null value removes its key.
    void WriteUserData(const std::string& player, const std::map<std::string, std::optional<std::string>>& values,
                       bool isPublic);
    int64_t Statistic(const std::string& player, const std::string& name);
    /// A repeated call with the same `report` is ignored. An empty `report` always counts.
    void IncreaseStatistic(const std::string& player, const std::string& name, int64_t by, const std::string& report,
                           int64_t now);

    // Data for the backend's operators.
    struct Report
    {
        std::string Reason, Description, Sender, SenderName, Target, TargetName;
    };
    void AddReport(const Report& report, int64_t now);
    void AddEvent(const std::string& player, const std::string& name, const std::string& body, int64_t now);

    /// Removes expired tickets, and old addresses and events. Also removes players who have not returned within 30 days
    /// of their first login and have no data, unless `isKept` returns true for them.
    void Tidy(int64_t now, const std::function<bool(const std::string& player)>& isKept);

private:
    using Value = std::variant<int64_t, std::string>;
    using Rows = std::vector<std::vector<std::string>>;
    /// `statement` must be a string literal, because its address identifies the prepared statement. The values replace
    /// its question marks.
    Rows run(const char* statement, const std::vector<Value>& values = {});
    /// Runs `write` as a transaction.
    void together(const std::function<void()>& write);
    std::optional<std::string> first(const Rows& rows) const;
    [[noreturn]] void fail() const;

    sqlite3* _database = nullptr;
    std::map<const char*, sqlite3_stmt*> _statements;
};

} // namespace tarnwick
