/*
 * Gives code a named function for each text it shows, so that ids are not scattered over the
 * callers. A call passes its id through text to LocalizationManager, which looks it up in the
 * table loaded at that moment. Some ids are public as well, for code that needs the id and not the
 * words, and a few depend on the build. The functions keep nothing, so a caller that holds on to a
 * returned string must ask again after a language change.
 */
#pragma once
#include "core/foundation/GameVersionManager.h"
#include "core/localization/LocalizationManager.h"

namespace tarnwick
{

/// The texts that code shows, named by their purpose. Each call returns the text in the current language.
class LocalizedStrings
{
    using Build = GameVersionManager;

public:
    // Ids, for code that passes them on.
    static constexpr const char* ID_INVITE = "Invite";
    // The value is the id in the tables of all languages, not the text to show. If it changes here
    // and not in a table, that language shows the marker with the id instead of its words.
    static constexpr const char* ID_COPY = "Copy";
    static constexpr const char* ID_ACHIEVEMENTS = "Achievements";
    // Differs from ID_ACHIEVEMENTS by the exclamation mark and not just by case, which ids ignore.
    static constexpr const char* ID_ACHIEVEMENTS_BUTTON = "achievements!";
    static constexpr const char* ID_MATCH_ERROR_TIMEOUT = "errorTimeoutLevelDownload";
    static constexpr const char* ID_CONNECTION_ERROR_NO_CONNECTION = "connectionErrorNoConnection";
    static constexpr const char* ID_MATCH_ERROR_PING_REGIONS = "errorPingRegions";
    static constexpr const char* ID_MATCH_ERROR_NEW_SERVER_STARTING = "errorNewServersStarting";
    static constexpr const char* ID_MATCH_ERROR_REGIONS_REQUEST = "errorRegionsRequest";
    static constexpr const char* ID_CONNECTION_ERROR_NO_SLOTS_AVAILABLE = "errorNoSlotsAvailable";
    // Reads like a finished message but is an id like the others and needs its own line in the
    // tables. It has no text function below, so code gets the words by passing the id to
    // GetTranslatedString.
    static constexpr const char* ID_INVALID_SERVER_IP = "Error! Invalid server IP.";
    static constexpr const char* ID_MATCH_ERROR_SERVER_GONE = "errorServerGone";
    static constexpr const char* ID_MATCH_ERROR_GAMES_FULL = "errorGamesFull";
    static constexpr const char* ID_MATCH_ERROR_NO_SERVERS_IN_REGION = "errorNoServersInRegion";
    static constexpr const char* ID_MATCH_ERROR_MATCHMAKING = "errorMatchmaking";
    // The PS4 counterpart of ID_ACHIEVEMENTS, used by PS4_ACHIEVEMENTS below.
    static constexpr const char* ID_TROPHIES = "Trophies";
    static constexpr const char* ID_TROPHIES_BUTTON = "trophies!";
    static constexpr const char* ID_XBOXCHAT_MUTE = "xboxChatMute";
    static constexpr const char* ID_XBOXCHAT_UNMUTE = "xboxChatUnmute";
    // A function and not a constant, because the id depends on the kind of build. Both ids need a
    // line in the tables, since each kind of build looks up only one of them:
    // "errorNoRegionsConsoles" on consoles, "errorNoRegions" elsewhere.
    static const char* ID_MATCH_ERROR_NO_REGIONS()
    {
        return Build::IsConsoleBuild() ? "errorNoRegionsConsoles" : "errorNoRegions";
    }
    static const char* ID_CONECTION_TIMEOUT()
    {
        return Build::IsConsoleBuild() ? "errorTimeoutConsoles" : "errorTimeout";
    }
    // The returned pointer refers to a string literal, so callers may keep it without copying.
    static const char* ID_MATCH_ERROR_INCOMPATIBLE_VERSON()
    {
        return Build::IsConsoleBuild() ? "errorIncompatibleVersionConsoles" : "errorIncompatibleVersion";
    }

    // Functions that write their id inline have no public constant above; the others share theirs,
    // so that the id and the text cannot drift apart.
    static std::string INVITE_TO_GAME() { return text("InviteToGame"); }
    static std::string INVITE() { return text(ID_INVITE); }
    static std::string COPY() { return text(ID_COPY); }
    static std::string SENT() { return text("Sent!"); }
    static std::string COPIED() { return text("Copied!"); }
    static std::string ACHIEVEMENTS() { return text(ID_ACHIEVEMENTS); }
    static std::string ACHIEVEMENTS_BUTTON() { return text(ID_ACHIEVEMENTS_BUTTON); }
    static std::string ERROR() { return text("Error"); }
    static std::string FULL() { return text("Full!"); }
    static std::string CONNECTING() { return text("connecting"); }
    static std::string INVITE_FAILED() { return text("Invite Failed"); }
    static std::string NOT_FOUND() { return text("Not found!"); }
    static std::string CONNECTING_TO_GAME() { return text("Connecting to game"); }
    // Spaces within an id are fine, because a tab separates the id from the text in the tables.
    static std::string JOINING_INVITED_GAME() { return text("Joining invited game"); }
    static std::string AUTHENTICATING_USER() { return text("Authenticating user"); }
    // Looks up the console wording on every build; there is no check here, so the caller decides
    // when it applies.
    static std::string BANNED_MESSAGE_CONSOLES() { return text("bannedMessageConsoles"); }
    static std::string USER_NOT_LOGGED_IN() { return text("UserNotLoggedIn"); }
    static std::string PLAYER_IN_GAME_PRESENCE_STATUS() { return text("PlayerInGamePresenceStatus"); }
    static std::string REPORT_USERNAME() { return text("reportUsername"); }
    static std::string MATCH_ERROR() { return text("matchError"); }
    static std::string MATCH_ERROR_FULL() { return text("matchErrorFull"); }
    static std::string MATCH_ERROR_INVALID_MODE() { return text("matchErrorInvalidMode"); }
    static std::string MATCH_ERROR_NOT_FOUND() { return text("matchErrorNotFound"); }
    static std::string MATCH_ERROR_TIMEOUT() { return text(ID_MATCH_ERROR_TIMEOUT); }
    static std::string MATCH_ERROR_PING_REGIONS() { return text(ID_MATCH_ERROR_PING_REGIONS); }
    static std::string MATCH_ERROR_NEW_SERVER_STARTING() { return text(ID_MATCH_ERROR_NEW_SERVER_STARTING); }
    static std::string MATCH_ERROR_REGIONS_REQUEST() { return text(ID_MATCH_ERROR_REGIONS_REQUEST); }
    static std::string MATCH_ERROR_GAMES_FULL() { return text(ID_MATCH_ERROR_GAMES_FULL); }
    static std::string MATCH_ERROR_MATCHMAKING() { return text(ID_MATCH_ERROR_MATCHMAKING); }
    static std::string BLOCKED_FROM_MULTIPLAYER_GAME() { return text("multiplayer session ban xbox"); }
    static std::string BLOCK_LIST_ERROR() { return text("blockListError"); }
    static std::string BLOCK_LIST_ERROR_DESCRIPTION() { return text("blockListErrorDescription"); }
    static std::string UNABLE_TO_ACCESS_FEATURE() { return text("UnableToAccessFeature"); }
    static std::string CONNECTION_ERROR_NO_CONNECTION() { return text(ID_CONNECTION_ERROR_NO_CONNECTION); }
    static std::string CONNECTION_ERROR_NO_SLOTS_AVAILABLE() { return text(ID_CONNECTION_ERROR_NO_SLOTS_AVAILABLE); }
    // Returns words for display, not a language code. For the code of the default language there
    // is LocalizationManager::GetDefaultLanguageID.
    static std::string SYSTEM_DEFAULT_LANGUAGE() { return text("systemDefaultLanguage"); }
    static std::string PS4_PLUS_SUBSCRIPTION_REQUIERED_MULTIPLAYER()
    {
        return text("PS4PlusSubscriptionRequieredMultiplayer");
    }
    static std::string PS4_SIGN_IN_TO_NETWORK() { return text("PS4SignInToNetwork"); }
    static std::string PS4_RECENTLY_MET_MESSAGE() { return text("PS4RecentlyMetMessage"); }
    static std::string PS4_ROOM_STATUS() { return text("PS4RoomStatus"); }
    // Does not look at the build: ACHIEVEMENTS returns the text for "Achievements" even on PS4, so
    // the caller has to choose between the two.
    static std::string PS4_ACHIEVEMENTS() { return text(ID_TROPHIES); }
    static std::string PS4_ACHIEVEMENTS_BUTTON() { return text(ID_TROPHIES_BUTTON); }
    static std::string SWITCH_USER_ID_INVALID() { return text("SwitchUserIdInvalidMessage"); }
    static std::string SWITCH_NSA_INVALID() { return text("SwitchNsaInvalidMessage"); }
    static std::string SWITCH_TOKEN_CACHE_INVALID() { return text("SwitchTokenCacheUnavailableMessage"); }
    static std::string SWITCH_NETWORK_COMMUNICATION_ERROR() { return text("SwitchNetworkCommunicationError"); }
    static std::string SWITCH_USER_ACCOUNT_ERROR() { return text("SwitchUserAccountError"); }
    static std::string SWITCH_LINK_TO_NINTENDO_ACCOUNT() { return text("SwitchLinkToNintendoAccount"); }
    static std::string SWITCH_NINTENDO_ONLINE_REQUIRED() { return text("SwitchNintendoOnlineRequired"); }
    static std::string SWITCH_NINTENDO_ONLINE_VERIFICATION_FAILED()
    {
        return text("SwitchNintendoOnlineVerificationFailed");
    }
    static std::string XBOX_USER_SIGN_IN() { return text("userSignIn"); }
    static std::string XBOX_USER_SIGN_IN_DESCRIPTION() { return text("userSignInDescription"); }
    static std::string XBOX_NO_USER_SIGNED_IN() { return text("noUserSignedIn"); }
    static std::string XBOX_NO_USER_SIGNED_IN_DESCRIPTION() { return text("noUserSignedInDescription"); }
    static std::string XBOXCHAT_MUTE() { return text(ID_XBOXCHAT_MUTE); }
    static std::string XBOXCHAT_UNMUTE() { return text(ID_XBOXCHAT_UNMUTE); }

    // The id function makes the choice between console and other builds, so code that passes on
    // the id and code that shows the text agree.
    static std::string CONECTION_TIMEOUT() { return text(ID_CONECTION_TIMEOUT()); }
    static std::string MATCH_ERROR_NO_REGIONS() { return text(ID_MATCH_ERROR_NO_REGIONS()); }
    static std::string MATCH_ERROR_INCOMPATIBLE_VERSON() { return text(ID_MATCH_ERROR_INCOMPATIBLE_VERSON()); }
    // The four controller texts ask for a PS4 build, not for a console build as the errors above
    // do. Other consoles therefore share the general wording with desktops, and only the ids that
    // end in " PS4" are special.
    static std::string CONTROLLER_RECONNECTED()
    {
        return text(Build::IsPS4Build() ? "Controller reconnected PS4" : "Controller reconnected");
    }
    static std::string CONTROLLER_RECONNECTED_DESCRIPTION()
    {
        return text(Build::IsPS4Build() ? "Controller has been reconnected PS4" : "Controller has been reconnected");
    }
    static std::string CONTROLLER_DISCONNECTED()
    {
        return text(Build::IsPS4Build() ? "Controller disconnected PS4" : "Controller disconnected");
    }
    // The detail text must use the same build test as CONTROLLER_DISCONNECTED, or title and
    // details could name the controller differently.
    static std::string CONTROLLER_DISCONNECTED_DESCRIPTION()
    {
        return text(Build::IsPS4Build() ? "controllerDisconnectedDetails PS4" : "controllerDisconnectedDetails");
    }
    // The two ids are different messages, not two versions of one: consoles are told to check the
    // internet connection, other builds that Steam is required.
    static std::string CONNECTION_PROBLEM()
    {
        return text(Build::IsConsoleBuild() ? "Check your internet connection" : "requires connection to steam");
    }
    // Gives the same text as MATCH_ERROR_INCOMPATIBLE_VERSON, so on a build that is not for
    // consoles it returns the general wording in spite of its name.
    static std::string CONSOLE_INCOMPATIVLE_GAME_VERSION() { return text(ID_MATCH_ERROR_INCOMPATIBLE_VERSON()); }

private:
    // Needs an existing LocalizationManager. Before its Initialize the result is an empty string.
    // No line length is passed, so Japanese texts come back without added breaks.
    static std::string text(const char* id) { return LocalizationManager::Instance()->GetTranslatedString(id); }
};

} // namespace tarnwick
