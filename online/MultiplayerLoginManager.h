#pragma once
#include "core/foundation/Singleton.h"
#include "online/Backend.h"
#include "online/BlockListData.h"
#include <map>
#include <set>

namespace tarnwick
{

class SteamAuthTicketVerifier;

/// What a player is told when he cannot play online, in his language.
struct MultiplayerLoginErrorData
{
    std::string ErrorTitle, ErrorDescription, ErrorID;
};

/// Logs the player in at the backend, at every load of the gameplay scene. Who he is, whom he has blocked and whether
/// he is banned outlives the scene. All that is online waits for "PlayfabLoginSuccess".
class MultiplayerLoginManager : public Singleton<MultiplayerLoginManager>
{
public:
    /// How the backend says of a ban that it has no end.
    static constexpr const char* PlayFabPermabanTimeString = "Indefinite";
    /// Of game time, after the last change of the block list.
    static constexpr double SecondsBeforeSaving = 5;

    MultiplayerLoginManager();
    ~MultiplayerLoginManager() override;

    /// "PlayfabLoginSuccess" follows, or "PlayfabLoginFail" and "MultiplayerLoginError". The argument changes nothing.
    void AuthorizeWithPlayfab(bool tryResolvePrivileges);
    void LogOut();
    bool IsLoggedIntoPlayfab() const { return login().IsLoggedIn; }
    /// Empty until he has been logged in.
    const std::string& GetLocalPlayFabID() const { return login().PlayFabID; }
    /// The same in a match; empty for one who plays alone.
    std::string GetLocalPlayFabIDForUpgrades() const;
    /// The backend has said who he is.
    void OnLoggedIn(std::string playFabID);

    /// Of the last failed login. A later success does not change it.
    bool IsBanned() const { return login().IsBanned; }
    /// Unknown until a login of this scene has failed.
    BackendError GetLoginFailureCode() const { return _loginFailErrorCode; }
    const std::string& GetPlayfabLoginErrorMessage() const { return _loginFailureErrorDetails; }

    /// Null until he has been logged in. Who changes it calls UpdateLocalPlayerBlockList.
    BlockListData* GetLocalPlayerBlockList();
    const BlockListData* GetLocalPlayerBlockList() const;
    /// Saves it with the account: at once, or once nothing has changed for some seconds. Tries so many times.
    void UpdateLocalPlayerBlockList(bool instant, int retries);

    void OnEnabled() override;
    void OnDestroyed() override;

private:
    struct Login
    {
        bool IsLoggedIn = false, IsBanned = false;
        std::string PlayFabID;
        std::optional<BlockListData> BlockList;
        /// What the account holds is not known: it must be read before it is written, or it would be lost.
        bool IsBlockListMissing = false;
        /// Who stood in the list at its last change.
        std::set<std::string> Known;
        /// Changes that the account may not hold yet: whom the player has blocked, and (none) whom not any longer.
        std::map<std::string, std::optional<BlockListData::Entry>> Unsaved;
    };
    static Login& login() { return App::Current().Kept<Login>(); }

    // Answers may come when the manager that has asked is gone; then `self` is none.
    static void onLoginSuccess(const Ref<MultiplayerLoginManager>& self, const BackendAnswer& answer);
    static void onLoginFailed(const Ref<MultiplayerLoginManager>& self, const BackendAnswer& answer);
    static void readBanDetails(const BackendAnswer& answer);
    static void tellOfError(const std::string& textID);

    static void loadBlockList();
    /// What the account holds, with those changes.
    static void useBlockList(BlockListData list);
    static void noteBlockListChanges();
    /// One attempt to write it, for a manager that may be gone or want something newer when it is answered.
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
    BackendError _loginFailErrorCode = BackendError::Unknown;
    std::string _loginFailureErrorDetails;
    /// Of the save that waits, or waits for its answer; 0 for none.
    int _pendingSave = 0;
    int _lastSave = 0;
    Running _waitBeforeSaving;
};

} // namespace tarnwick
