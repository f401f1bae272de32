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

/// What the backend keeps, in a database of one file. What a call has written outlives the end of the process. Secrets
/// come here as hashes only. Times are seconds since 1970. What cannot be done is thrown as a std::runtime_error.
class BackendStore
{
public:
    explicit BackendStore(const std::string& file);
    ~BackendStore();
    BackendStore(const BackendStore&) = delete;

    // Players, and the tickets by which they are known.
    std::optional<std::string> FindPlayer(const std::string& publicKey);
    void AddPlayer(const std::string& player, const std::string& publicKey, int64_t now);
    /// From before there were keys.
    struct OldPlayer
    {
        std::string Id, SecretHash;
    };
    std::optional<OldPlayer> FindOldPlayer(const std::string& beginOfSecretHash);
    void SetKey(const std::string& player, const std::string& publicKey);
    /// He has logged in again.
    void NoteReturn(const std::string& player);
    /// From where he came last. `address` is a hash too.
    void SetAddress(const std::string& player, const std::string& address, int64_t now);
    std::vector<std::string> PlayersFrom(const std::string& address, int64_t since);
    void SetDisplayName(const std::string& player, const std::string& name);
    std::string DisplayNameOf(const std::string& player);
    /// Each player keeps his latest ten.
    void AddSession(const std::string& ticketHash, const std::string& player, int64_t expires);
    std::optional<std::string> PlayerOfSession(const std::string& ticketHash, int64_t now);

    // Tickets that open one game to one player, once. Each player keeps his latest three.
    void AddMatchTicket(const std::string& ticketHash, const std::string& lobbyID, const std::string& player,
                        int64_t expires);
    std::optional<std::string> TakeMatchTicket(const std::string& ticketHash, const std::string& lobbyID, int64_t now);

    // What players keep.
    struct Datum
    {
        std::string Value;
        bool IsPublic = false;
    };
    std::map<std::string, Datum> UserData(const std::string& player);
    /// All of it or nothing. None removes a key.
    void WriteUserData(const std::string& player, const std::map<std::string, std::optional<std::string>>& values,
                       bool isPublic);
    int64_t Statistic(const std::string& player, const std::string& name);
    /// What comes again with the same `report` was counted before; an empty one is always new.
    void IncreaseStatistic(const std::string& player, const std::string& name, int64_t by, const std::string& report,
                           int64_t now);

    // What those who run the backend read.
    struct Report
    {
        std::string Reason, Description, Sender, SenderName, Target, TargetName;
    };
    void AddReport(const Report& report, int64_t now);
    void AddEvent(const std::string& player, const std::string& name, const std::string& body, int64_t now);

    /// Drops tickets that have expired, events after 90 days, and players who did not come back within 30 days of their
    /// first login and left nothing. `isKept` may want one for other reasons.
    void Tidy(int64_t now, const std::function<bool(const std::string& player)>& isKept);

private:
    using Value = std::variant<int64_t, std::string>;
    using Rows = std::vector<std::vector<std::string>>;
    /// `statement` must be a literal; the values take the places of its question marks.
    Rows run(const char* statement, const std::vector<Value>& values = {});
    /// All that it writes, or nothing.
    void together(const std::function<void()>& write);
    std::optional<std::string> first(const Rows& rows) const;
    [[noreturn]] void fail() const;

    sqlite3* _database = nullptr;
    std::map<const char*, sqlite3_stmt*> _statements;
};

} // namespace tarnwick
