#pragma once
#include "engine/describe/Node.h"
#include <map>

namespace tarnwick
{

template <class T>
class TypeOf;

/// The settings of a backend. All of them have defaults. docs/hosting.md describes them.
struct BackendSettings
{
    /// Data that the game requests by name. Values that are not texts are sent as texts that contain JSON.
    std::map<std::string, Node> TitleData{{"LBSIncludeStandardLevels", Node::Of(true)}};
    struct NewsItem
    {
        std::string Timestamp, Title, Body;
        static void Describe(TypeOf<NewsItem>& type);
    };
    /// Newest first, or in the order of the file if one of them has no valid time.
    std::vector<NewsItem> News;
    /// By player id. An entry contains the end of the ban ("Indefinite" for a permanent one) and the message for the
    /// player.
    std::map<std::string, Node> Bans;
    /// Players who can give commands to game servers.
    std::vector<std::string> Administrators;
    /// By player id and key.
    std::map<std::string, std::map<std::string, std::string>> ReadOnlyData;

    struct ServerRegion
    {
        std::string Name;
        /// Must respond to plain HTTP requests. If empty, the backend's own address is used.
        std::string PingAddress;
        bool IsAvailable = true;
        static void Describe(TypeOf<ServerRegion>& type);
    };
    /// If there are none, all regions use the same servers.
    std::vector<ServerRegion> Regions;

    /// The game server that was built with this backend. It is not part of the file.
    std::string GameServer;
    /// The command that starts a game server, as separate words. The backend adds options to it. If it is empty, no
    /// servers are started.
    std::vector<std::string> StartGame;
    /// The version of the servers that the backend starts. If it is empty, every version that a client asks for is
    /// accepted.
    std::string BuildVersion;
    int FirstGamePort = 7800, MostGames = 8;
    /// There are twice as many ports as games, because a game that has just ended may still be using its port.
    int GamePorts() const { return 2 * MostGames; }

    // Limits for one address. The players of a household or a mobile network can share an address.
    /// Connections with an unfinished request at the same time.
    int ConnectionsPerAddress = 64;
    /// New accounts.
    int AccountsPerHour = 60;

    /// The name or address by which players reach this machine. With the default, only players on this machine can
    /// connect.
    std::string Host = "127.0.0.1";
    /// "host:port"; port 0 chooses a free one. If it is empty, the port is 8085. It is then only open to this machine,
    /// unless Host has been changed.
    std::string Listen;
    /// The URL by which others reach the backend, if there is a web server in front of it.
    std::string Url;
    /// The backend uses TLS if both are set.
    std::string CertificateFile, KeyFile;
    /// The folder for the backend's files. Hosted levels are in its subfolder "Levels".
    std::string Folder;

    /// Returns the address to listen at for a port.
    std::string AddressFor(int port) const;

    static void Describe(TypeOf<BackendSettings>& type);
    /// Throws DataError, which contains the position of the mistake.
    static BackendSettings Read(std::string_view text, const std::string& file);
};

} // namespace tarnwick
