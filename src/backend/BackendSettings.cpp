#include "backend/BackendSettings.h"
#include "engine/base/Calendar.h"
#include "engine/describe/Record.h"
#include "net/schema/GameMode.h"
#include <algorithm>
#include <functional>

namespace tarnwick
{

void BackendSettings::NewsItem::Describe(TypeOf<NewsItem>& type)
{
    type.Field("Timestamp", &NewsItem::Timestamp);
    type.Field("Title", &NewsItem::Title);
    type.Field("Body", &NewsItem::Body);
}

void BackendSettings::ServerRegion::Describe(TypeOf<ServerRegion>& type)
{
    type.Field("Name", &ServerRegion::Name);
    type.Field("PingAddress", &ServerRegion::PingAddress);
    type.Field("IsAvailable", &ServerRegion::IsAvailable);
}

void BackendSettings::Describe(TypeOf<BackendSettings>& type)
{
    using T = BackendSettings;
    type.Field("TitleData", &T::TitleData);
    type.Field("News", &T::News);
    type.Field("Bans", &T::Bans);
    type.Field("Administrators", &T::Administrators);
    type.Field("ReadOnlyData", &T::ReadOnlyData);
    type.Field("Regions", &T::Regions);
    type.Field("StartGame", &T::StartGame);
    type.Field("BuildVersion", &T::BuildVersion);
    type.Field("FirstGamePort", &T::FirstGamePort).Range(1, 65535);
    type.Field("MostGames", &T::MostGames).Range(0, 10'000);
    type.Field("ConnectionsPerAddress", &T::ConnectionsPerAddress).Range(1, 100'000);
    type.Field("AccountsPerHour", &T::AccountsPerHour).Range(1, 1'000'000);
    type.Field("Host", &T::Host);
    type.Field("Listen", &T::Listen);
    type.Field("Url", &T::Url);
    type.Field("CertificateFile", &T::CertificateFile);
    type.Field("KeyFile", &T::KeyFile);
    type.Field("Folder", &T::Folder);
}

std::string BackendSettings::AddressFor(int port) const
{
    return (Host == "127.0.0.1" ? "127.0.0.1:" : "0.0.0.0:") + std::to_string(port);
}

namespace
{
/// The game skips entries that it cannot read, so mistakes must be reported here.
void checkLists(const std::map<std::string, Node>& titleData, const std::string& file)
{
    for (const char* key : {"TikTokVideos", "TwitchDevStreams", "TwitchDevVideos", "TwitchGameStreams"})
    {
        const auto list = titleData.find(key);
        if (list == titleData.end() || list->second.Is(Node::Kind::Text)) // "" means that there is no list
            continue;
        if (!list->second.Is(Node::Kind::List))
            throw DataError(file, list->second.Line,
                            std::string(key) + " must be a list, not " + list->second.KindName());
        for (const Node& entry : list->second.Items())
        {
            if (!entry.Is(Node::Kind::Record))
                throw DataError(file, entry.Line,
                                std::string(key) + " must contain only records, not " + entry.KindName());
            for (const auto& [name, value] : entry.Members())
                if (const bool isNumber = name == "user_id" || name == "viewer_count";
                    !value.Is(isNumber ? Node::Kind::Whole : Node::Kind::Text))
                    throw DataError(file, value.Line,
                                    "\"" + name + "\" in " + key + " must be " +
                                        (isNumber ? "a whole number" : "text") + ", not " + value.KindName());
        }
    }
}
} // namespace

BackendSettings BackendSettings::Read(std::string_view text, const std::string& file)
{
    Types types;
    Reader reader(types, file);
    reader.AddToLists = true;
    reader.UnknownMembersFail = true;
    BackendSettings settings;
    const Node root = ParseJson(text, file);
    ValueOps<BackendSettings>::Read(reader, root, settings);
    checkLists(settings.TitleData, file);
    if (const int last = settings.FirstGamePort + settings.GamePorts() - 1; last > 65535)
        throw DataError(file, root.Find("FirstGamePort")->Line, // the default is low enough for all games
                        "with two ports for each game, the last one would be " + std::to_string(last) +
                            ", but ports end at 65535");
    for (const auto& [player, ban] : settings.Bans)
        if (const Node* until = ban.Find("Until");
            !ban.Is(Node::Kind::Record) || (until && until->Text() != "Indefinite" && !ReadTime(until->Text())))
            throw DataError(file, ban.Line,
                            "\"Until\" of a ban must be a time such as 2027-02-28T00:00:00Z, or \"Indefinite\"");
    for (const auto& [player, ban] : settings.Bans)
        if (const Node* mode = ban.Find("GameMode"))
        {
            const std::string name = mode->Is(Node::Kind::Whole) ? std::to_string(mode->Whole()) : mode->Text();
            GameMode known{};
            if (!EnumValue(name, known) || EnumName(known) == std::to_string(static_cast<int>(known)))
                throw DataError(file, mode->Line, "there is no game mode with this name");
        }
    const auto timeOf = [](const NewsItem& item) { return ReadTime(item.Timestamp); };
    if (std::ranges::all_of(settings.News, [&](const NewsItem& item) { return timeOf(item).has_value(); }))
        std::ranges::stable_sort(settings.News, std::greater(), timeOf);
    return settings;
}

} // namespace tarnwick
