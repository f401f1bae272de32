/*
 * Handles logging in and the data kept for each player. A client first fetches a challenge, then
 * sends it back inside a signed ticket; loginWithSteam checks the signature, uses up the
 * challenge, finds or adds the player and opens a session. The other requests work on the player
 * named in the Asker. A request that breaks a rule ends with a thrown BackendRefusal, so the order
 * of checks and writes decides what a refused request leaves behind.
 */
#include "backend/BackendService.h"
#include "engine/base/Secret.h"
#include "engine/base/Text.h"
#include <algorithm>
#include <cstdio>

namespace tarnwick
{

namespace
{
constexpr int64_t secondsOfSession = 86'400;
constexpr int64_t secondsOfChallenge = 60, secondsOfAddress = 86'400;
// The limit is 65,536 bytes, and updateUserData counts the keys as well as the values.
constexpr size_t mostUserData = 20, mostUserBytes = 64 * 1024;

/// True for characters that are invisible or that change the direction of the text.
bool isUnseen(char32_t letter)
{
    // Both ends of a range are included, so a single character is written with two equal ends. The
    // ordinary space, 0x20, lies just outside the first range and is kept.
    constexpr std::pair<char32_t, char32_t> ranges[] = {{0, 0x1F},        {0x7F, 0x9F},     {0xAD, 0xAD},
                                                        {0x200B, 0x200F}, {0x2028, 0x202E}, {0x2060, 0x206F},
                                                        {0xFE00, 0xFE0F}, {0xFEFF, 0xFEFF}, {0xE0000, 0xE0FFF}};
    return std::ranges::any_of(ranges,
                               [&](const auto& range) { return letter >= range.first && letter <= range.second; });
}

/// Removes line breaks and invisible characters, and shortens the text so that it fits on a name tag.
std::string displayNameOf(const std::string& text)
{
    std::u32string name = ToCodePoints(text);
    // Unseen characters go before the cut, so they do not use up any of the 32 places. The cut
    // counts code points, not bytes, and so cannot split a character. The result may be empty, in
    // which case loginWithSteam keeps the old name.
    std::erase_if(name, isUnseen);
    return Trim(FromCodePoints(name.substr(0, 32)));
}

/// If no keys were requested, all of them are wanted.
bool isWanted(const std::vector<std::string>& keys, const std::string& key)
{
    return keys.empty() || std::ranges::find(keys, key) != keys.end();
}
} // namespace

// --- Logging in ---

/// The challenge is not stored. It contains its own creation time, and a signature that proves that it is from here.
Node BackendService::getLoginChallenge(const Asker&, const BackendRequest&)
{
    // Room for 16 hexadecimal digits and the final zero. The fixed width lets useChallenge find
    // the time by position: 255 becomes 00000000000000ff.
    char time[17];
    std::snprintf(time, sizeof time, "%016llx", static_cast<unsigned long long>(Now()));
    const std::string begin = time + Secret::New().substr(0, 16);
    Node answer = Node::MakeRecord();
    answer.Add("Challenge", Node::Of(begin + Secret::Derived(_challengeKey, begin).substr(0, 32)));
    return answer;
}

void BackendService::useChallenge(const std::string& challenge)
{
    const std::string begin = challenge.substr(0, 32);
    const bool isOurs = challenge.substr(32) == Secret::Derived(_challengeKey, begin).substr(0, 32);
    // The time is parsed only once the signature matches, so it is known to be in the format
    // written above. A foreign challenge gets 0 and is refused below. One created at second 1000
    // is accepted up to 1059, and refused from 1060 on.
    const int64_t expires = isOurs ? std::stoll(begin.substr(0, 16), nullptr, 16) + secondsOfChallenge : 0;
    // Expired entries can be forgotten, because their time alone gets them refused. This keeps the
    // collection down to challenges that could still be repeated.
    std::erase_if(_usedChallenges, [now = Now()](const auto& each) { return each.second <= now; });
    if (expires <= Now() || !_usedChallenges.emplace(challenge, expires).second)
        throw BackendRefusal(401, "NotAuthenticated", "The challenge is unknown, used or expired");
}

std::optional<std::string> BackendService::findPlayer(const LoginTicket& ticket)
{
    if (const std::optional<std::string> player = _store.FindPlayer(ticket.Key))
        return player;
    // An account that has no key yet under this ticket is looked up by its old name. An unknown
    // name and a wrong proof give the same empty result.
    const std::optional<BackendStore::OldPlayer> old = _store.FindOldPlayer(ticket.OldName);
    if (!old || ticket.ProofBy(old->SecretHash) != ticket.OldProof)
        return {};
    // From now on the key alone finds this player, and the old proof is no longer needed.
    _store.SetKey(old->Id, ticket.Key);
    return old->Id;
}

std::string BackendService::addPlayer(const Asker& asker, const LoginTicket& ticket)
{
    // Otherwise, a banned player could delete their secret and get a new account.
    for (const std::string& neighbour : _store.PlayersFrom(hashOf(asker.Address), Now() - secondsOfAddress))
        if (banOf(neighbour))
            throw BackendRefusal(403, "NotAuthorized", "This address cannot create more accounts at the moment");
    limit(_limitsOfAccounts, asker.Address, Uptime());
    std::string player = Secret::New().substr(0, 16);
    _store.AddPlayer(player, ticket.Key, Now());
    return player;
}

Node BackendService::loginWithSteam(const Asker& asker, const BackendRequest& request)
{
    const std::optional<LoginTicket> shown = LoginTicket::Read(request.Text("SteamTicket", 1024));
    if (!shown)
        throw BackendRefusal(400, "InvalidParams", "'SteamTicket' is not a ticket of this version of the game");
    if (!shown->IsSigned())
        throw BackendRefusal(401, "NotAuthenticated", "The signature of the ticket does not match its key");
    // Comes after the signature check, so a ticket with a bad signature does not use up a
    // challenge. The challenge stays used even if the login fails further down: after
    // AccountNotFound, a client needs a new one to try again with CreateAccount.
    useChallenge(shown->Challenge);
    std::optional<std::string> player = findPlayer(*shown);
    if (!player && !request.Flag("CreateAccount"))
        throw BackendRefusal(404, "AccountNotFound", "There is no such account");
    if (player)
    {
        // Must come before the writes below, so that a banned player's attempt records no return,
        // address or session.
        refuseIfBanned(*player, asker.Address);
        _store.NoteReturn(*player);
    }
    else
        player = addPlayer(asker, *shown);
    _store.SetAddress(*player, hashOf(asker.Address), Now());
    if (const std::string name = displayNameOf(request.Text("DisplayName")); !name.empty())
        _store.SetDisplayName(*player, name);

    // The store gets only the hash, and the ticket itself goes only to the client. Whoever looks
    // up a session must hash the ticket first.
    const std::string ticket = Secret::New();
    _store.AddSession(Secret::Hash(ticket), *player, Now() + secondsOfSession);
    Node answer = Node::MakeRecord();
    answer.Add("PlayFabId", Node::Of(*player));
    answer.Add("SessionTicket", Node::Of(ticket));
    return answer;
}

// --- Players' data ---

Node BackendService::getUserData(const Asker& asker, const BackendRequest& request)
{
    const std::string asked = request.Text("PlayFabId");
    // This may refer to the local text above, which therefore has to outlive the loop.
    const std::string& player = asked.empty() ? asker.Player : asked;
    const std::vector<std::string> keys = request.Texts("Keys");
    Node answer = Node::MakeRecord();
    Node& data = answer.Add("Data", Node::MakeRecord());
    // Another player's private entries are left out without an error, so the asker cannot tell
    // them from missing ones.
    for (const auto& [key, datum] : _store.UserData(player))
        if (isWanted(keys, key) && (datum.IsPublic || player == asker.Player))
        {
            Node& record = data.Add(key, Node::MakeRecord());
            record.Add("Value", Node::Of(datum.Value));
            record.Add("Permission", Node::Of(std::string(datum.IsPublic ? "Public" : "Private")));
        }
    return answer;
}

Node BackendService::updateUserData(const Asker& asker, const BackendRequest& request)
{
    std::map<std::string, std::optional<std::string>> values;
    // The size of each entry as it would be after the update. The limits are checked against this,
    // and nothing is written until all checks have passed.
    std::map<std::string, size_t> kept;
    for (const auto& [key, datum] : _store.UserData(asker.Player))
        kept[key] = key.size() + datum.Value.size();
    const auto bytes = [&kept]
    {
        size_t sum = 0;
        for (const auto& [key, size] : kept)
            sum += size;
        return sum;
    };
    // An account with 70,000 bytes may stay at that size or shrink, but not grow; one with 10,000
    // may grow to 65,536.
    const size_t before = bytes();
    if (const Node* data = request.Find("Data"))
        for (const auto& [key, value] : data->Members())
        {
            if (key.empty() || key.size() > 100 || !(value.IsNone() || value.Is(Node::Kind::Text)))
                throw BackendRefusal(400, "InvalidParams",
                                     "'Data' needs keys of 1 to 100 bytes, with text or null as values");
            // Null marks a key for deletion, while an empty text is a value like any other and
            // still counts towards the limits.
            values[key] = value.IsNone() ? std::nullopt : std::optional(value.Text());
            if (value.IsNone())
                kept.erase(key);
            else
                kept[key] = key.size() + value.Text().size();
        }
    // Counts the keys that remain, so an account with 20 keys can swap one for another in a single
    // request.
    if (kept.size() > mostUserData)
        throw BackendRefusal(400, "InvalidParams", "'Data' has too many keys");
    // An account that already has more data can still reduce it.
    if (bytes() > std::max(before, mostUserBytes))
        throw BackendRefusal(413, "DataLengthExceeded", "An account can store at most 64 KB");
    // Anything but exactly "Public", including a missing permission, makes the written data
    // private.
    _store.WriteUserData(asker.Player, values, request.Text("Permission") == "Public");
    return Node::MakeRecord();
}

Node BackendService::getUserReadOnlyData(const Asker& asker, const BackendRequest& request)
{
    if (const std::string player = request.Text("PlayFabId"); !player.empty() && player != asker.Player)
        throw BackendRefusal(403, "NotAuthorized", "This data belongs to another player");
    const std::vector<std::string> keys = request.Texts("Keys");
    Node answer = Node::MakeRecord();
    Node& data = answer.Add("Data", Node::MakeRecord());
    // A player without an entry gets an empty record, not an error.
    if (const auto own = _settings.ReadOnlyData.find(asker.Player); own != _settings.ReadOnlyData.end())
        for (const auto& [key, value] : own->second)
            if (isWanted(keys, key))
                data.Add(key, Node::MakeRecord()).Add("Value", Node::Of(value));
    return answer;
}

Node BackendService::getPlayerStatistics(const Asker& asker, const BackendRequest& request)
{
    Node answer = Node::MakeRecord();
    Node& statistics = answer.Add("Statistics", Node::MakeList());
    std::vector<std::string> names = request.Texts("StatisticNames");
    // Names beyond the first 20 are ignored. The minimum also keeps a shorter list from being
    // filled up with empty names.
    names.resize(std::min<size_t>(names.size(), 20));
    // A statistic with the value 0 is left out of the answer, just like one that was never set.
    for (const std::string& name : names)
        if (const int64_t value = _store.Statistic(asker.Player, name))
        {
            Node& statistic = statistics.Add(Node::MakeRecord());
            statistic.Add("StatisticName", Node::Of(name));
            statistic.Add("Value", Node::Of(value));
            statistic.Add("Version", Node::Of(int64_t(0)));
        }
    return answer;
}

} // namespace tarnwick
