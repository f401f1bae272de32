#pragma once
#include "core/foundation/Singleton.h"
#include "online/Backend.h"
#include "online/BlockListData.h"
#include <map>
#include <set>

namespace tarnwick
{

class SteamAuthTicketVerifier;

/// The message for a player who cannot play online, in their language.
struct MultiplayerLoginErrorData
{
    std::string ErrorTitle, ErrorDescription, ErrorID;
};

/// Logs the player in at the backend each time the gameplay scene loads. The player's id, their block list and their
/// ban outlive the scene. All online features wait for "PlayfabLoginSuccess".
class MultiplayerLoginManager : public Singleton<MultiplayerLoginManager>
{
public:
    /// The backend sends this instead of an end date if a ban is permanent.
    static constexpr const char* PlayFabPermabanTimeString = "Indefinite";
    /// In game time, after the last change of the block list.
    static constexpr double SecondsBeforeSaving = 5;

    MultiplayerLoginManager();
    ~MultiplayerLoginManager() override;

    /// Logs the player in, and later dispatches "PlayfabLoginSuccess", or "PlayfabLoginFail" and
    /// "MultiplayerLoginError". In builds for the store without player accounts, it only dispatches "PlayfabLoginFail",
    /// at once. Does nothing on servers. The argument has no effect.
    void AuthorizeWithPlayfab(bool tryResolvePrivileges);
    void LogOut();
    /// Asks the backend whether the player has been banned since the login.
    static void CheckForBan(Callback<bool> whenKnown);
    bool IsLoggedIntoPlayfab() const { return login().IsLoggedIn; }
    /// True while the backend has not answered yet.
    bool IsLoggingIn() const { return _isLoggingIn; }
    /// Empty before the first login.
    const std::string& GetLocalPlayFabID() const { return login().PlayFabID; }
    /// The same id in an online match. Empty in single player.
    std::string GetLocalPlayFabIDForUpgrades() const;
    /// Stores the id that the player was given.
    void OnLoggedIn(std::string playFabID);

    /// True if the last login was refused because of a ban, or if the player has been banned since then.
    bool IsBanned() const { return login().IsBanned; }
    /// Unknown until a login has failed in this scene.
    BackendError GetLoginFailureCode() const { return _loginFailErrorCode; }
    const std::string& GetPlayfabLoginErrorMessage() const { return _loginFailureErrorDetails; }

    /// Null before the first login. Call UpdateLocalPlayerBlockList after changing it.
    BlockListData* GetLocalPlayerBlockList();
    const BlockListData* GetLocalPlayerBlockList() const;
    /// Saves the block list with the account, either at once or when it has not changed for SecondsBeforeSaving.
    /// `retries` is the maximum number of attempts.
    void UpdateLocalPlayerBlockList(bool instant, int retries);

    void OnEnabled() override;
    void OnDestroyed() override;

private:
    struct Login
    {
        bool IsLoggedIn = false, IsBanned = false;
        std::string PlayFabID;
        std::optional<BlockListData> BlockList;
        /// True if the account's list could not be read. It must be read before the next write, which would otherwise
        /// erase it.
        bool IsBlockListMissing = false;
        /// The ids that were in the list at its last change.
        std::set<std::string> Known;
        /// Changes that may not have reached the account yet: the entry of a blocked player, or null for a player who
        /// was unblocked.
        std::map<std::string, std::optional<BlockListData::Entry>> Unsaved;
    };
    static Login& login() { return App::Current().Kept<Login>(); }

    // If the manager has been destroyed before the answer arrives, `self` is null.
    static void onLoginSuccess(const Ref<MultiplayerLoginManager>& self, const BackendAnswer& answer);
    static void onLoginFailed(const Ref<MultiplayerLoginManager>& self, const BackendAnswer& answer);
    static void readBanDetails(const BackendAnswer& answer);
    static void tellOfError(const std::string& textID);

    static void loadBlockList();
    /// Takes over the account's list and applies the unsaved changes to it.
    static void useBlockList(BlockListData list);
    static void noteBlockListChanges();
    /// One attempt to write the list. When the answer arrives, the manager may be gone or may have started a newer
    /// save.
    struct Save
    {
        Ref<MultiplayerLoginManager> Manager;
        int Number = 0, AttemptsLeft = 1;
    };
    Routine saveBlockListLater(Save save);
    static void saveBlockListNow(const Save& save);
    static void writeBlockList(const Save& save);
    static void onBlockListSaved(const Save& save, const BackendAnswer& answer);

    std::unique_ptr<SteamAuthTicketVerifier> _steamAuthTicketVerifier;
    bool _isLoggingIn = false;
    BackendError _loginFailErrorCode = BackendError::Unknown;
    std::string _loginFailureErrorDetails;
    /// The number of the save that is waiting to start or for its answer; 0 if there is none.
    int _pendingSave = 0;
    int _lastSave = 0;
    Running _waitBeforeSaving;
};

} // namespace tarnwick
