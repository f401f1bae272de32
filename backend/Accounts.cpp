#include "backend/BackendService.h"
#include "engine/base/Secret.h"
#include "engine/base/Text.h"
#include <algorithm>
#include <set>

namespace tarnwick
{

namespace
{
constexpr int64_t secondsOfSession = 86'400;
constexpr size_t mostUserData = 20, longestUserDatum = 256 * 1024;

/// What takes no place itself, or turns the text around it.
bool isUnseen(char32_t letter)
{
    constexpr std::pair<char32_t, char32_t> ranges[] = {{0, 0x1F},        {0x7F, 0x9F},     {0xAD, 0xAD},
                                                        {0x200B, 0x200F}, {0x2028, 0x202E}, {0x2060, 0x206F},
                                                        {0xFE00, 0xFE0F}, {0xFEFF, 0xFEFF}, {0xE0000, 0xE0FFF}};
    return std::ranges::any_of(ranges,
                               [&](const auto& range) { return letter >= range.first && letter <= range.second; });
}

/// One line without anything that cannot be seen, and not longer than a name tag.
std::string displayNameOf(const std::string& text)
{
    std::u32string name = ToCodePoints(text);
    std::erase_if(name, isUnseen);
    return Trim(FromCodePoints(name.substr(0, 32)));
}

/// Those that were asked for, or all.
bool isWanted(const std::vector<std::string>& keys, const std::string& key)
{
    return keys.empty() || std::ranges::find(keys, key) != keys.end();
}
} // namespace

Node BackendService::loginWithSteam(const Asker&, const BackendRequest& request)
{
    const std::string secret = LowerCase(request.Text("SteamTicket", 1024));
    if (secret.size() < 32 || secret.find_first_not_of("0123456789abcdef") != std::string::npos)
        throw BackendRefusal(400, "InvalidParams", "'SteamTicket' must be 32 or more hexadecimal digits");
    std::optional<std::string> player = _store.FindPlayer(Secret::Hash(secret));
    if (!player && !request.Flag("CreateAccount"))
        throw BackendRefusal(404, "AccountNotFound", "There is no such account");
    if (player)
        refuseIfBanned(*player);
    else
        _store.AddPlayer(player.emplace(Secret::New().substr(0, 16)), Secret::Hash(secret), Now());
    if (const std::string name = displayNameOf(request.Text("DisplayName")); !name.empty())
        _store.SetDisplayName(*player, name);

    const std::string ticket = Secret::New();
    _store.AddSession(Secret::Hash(ticket), *player, Now() + secondsOfSession);
    Node answer = Node::MakeRecord();
    answer.Add("PlayFabId", Node::Of(*player));
    answer.Add("SessionTicket", Node::Of(ticket));
    return answer;
}

Node BackendService::getUserData(const Asker& asker, const BackendRequest& request)
{
    const std::string asked = request.Text("PlayFabId");
    const std::string& player = asked.empty() ? asker.Player : asked;
    const std::vector<std::string> keys = request.Texts("Keys");
    Node answer = Node::MakeRecord();
    Node& data = answer.Add("Data", Node::MakeRecord());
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
    std::set<std::string> kept;
    for (const auto& [key, datum] : _store.UserData(asker.Player))
        kept.insert(key);
    if (const Node* data = request.Find("Data"))
        for (const auto& [key, value] : data->Members())
        {
            if (key.empty() || key.size() > 100 || value.Text().size() > longestUserDatum ||
                !(value.IsNone() || value.Is(Node::Kind::Text)))
                throw BackendRefusal(400, "InvalidParams", "'Data' holds what cannot be kept");
            values[key] = value.IsNone() ? std::nullopt : std::optional(value.Text());
            value.IsNone() ? void(kept.erase(key)) : void(kept.insert(key));
        }
    if (kept.size() > mostUserData)
        throw BackendRefusal(400, "InvalidParams", "'Data' has too many keys");
    _store.WriteUserData(asker.Player, values, request.Text("Permission") == "Public");
    return Node::MakeRecord();
}

Node BackendService::getUserReadOnlyData(const Asker& asker, const BackendRequest& request)
{
    if (const std::string player = request.Text("PlayFabId"); !player.empty() && player != asker.Player)
        throw BackendRefusal(403, "NotAuthorized", "That belongs to somebody else");
    const std::vector<std::string> keys = request.Texts("Keys");
    Node answer = Node::MakeRecord();
    Node& data = answer.Add("Data", Node::MakeRecord());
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
    names.resize(std::min<size_t>(names.size(), 20));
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
