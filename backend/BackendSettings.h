#pragma once
#include "engine/describe/Node.h"
#include <map>

namespace tarnwick
{

template <class T>
class TypeOf;

/// What the people who run a backend decide. All of it has a default; docs/hosting.md tells what is good for what.
struct BackendSettings
{
    /// What the game asks for by name. All but texts reach it as JSON in a text.
    std::map<std::string, Node> TitleData{{"LBSIncludeStandardLevels", Node::Of(true)}};
    struct NewsItem
    {
        std::string Timestamp, Title, Body;
        static void Describe(TypeOf<NewsItem>& type);
    };
    /// Newest first.
    std::vector<NewsItem> News;
    /// By player: until when ("Indefinite" for ever), and what the game tells him.
    std::map<std::string, Node> Bans;
    /// Players whose commands game servers obey.
    std::vector<std::string> Administrators;
    /// By player and name.
    std::map<std::string, std::map<std::string, std::string>> ReadOnlyData;

    struct ServerRegion
    {
        std::string Name;
        /// Answers plain HTTP there. Empty for the backend's own.
        std::string PingAddress;
        bool IsAvailable = true;
        static void Describe(TypeOf<ServerRegion>& type);
    };
    /// Without any, all servers stand in one place, whichever region a player wants.
    std::vector<ServerRegion> Regions;

    /// The words of the command that starts a game server; what it is to do is added to them. None are started without.
    std::vector<std::string> StartGame;
    /// Of the servers that it starts. Empty for any that a client asks for.
    std::string BuildVersion;
    int FirstGamePort = 7800, MostGames = 8;

    // What one address may do, which a household or a mobile network shares.
    /// Connections that keep the backend waiting at the same time.
    int ConnectionsPerAddress = 64;
    /// New accounts.
    int AccountsPerHour = 60;

    /// By which players reach this machine. Only another one than this opens it to others.
    std::string Host = "127.0.0.1";
    /// "host:port"; the port 0 is a free one. Empty for 8085 of the loopback address, or of all where Host is another.
    std::string Listen;
    /// By which others reach the backend, where something stands before it.
    std::string Url;
    /// With both it speaks TLS.
    std::string CertificateFile, KeyFile;
    /// Where it keeps its files. Hosted levels lie in "Levels" there.
    std::string Folder;

    /// The address to listen at, for a port.
    std::string AddressFor(int port) const;

    static void Describe(TypeOf<BackendSettings>& type);
    /// Throws DataError, which says where the mistake is.
    static BackendSettings Read(std::string_view text, const std::string& file);
};

} // namespace tarnwick
