/*
 * Logs the player in to the backend, records whether they are banned and keeps their block list in
 * step with the stored one. AuthorizeWithPlayfab starts the login; a success leads through
 * loadBlockList to the PlayfabLoginSuccess event, a failure to PlayfabLoginFail. The data behind
 * login() outlives a scene's manager, so answers are handled by static methods, which can work
 * after the manager is gone. Changes to the block list go through UpdateLocalPlayerBlockList,
 * which notes them in Unsaved, writes the whole list and retries after a failure.
 */
#include "online/MultiplayerLoginManager.h"
#include "core/foundation/GameVersionManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/localization/LocalizedStrings.h"
#include "engine/base/Calendar.h"
#include "engine/base/Text.h"
#include "flow/GameModeManager.h"
#include "online/BanOrWarningMessage.h"
#include "online/PlayFabPlayerDataManager.h"
#include "online/SteamAuthTicketVerifier.h"
#include "ui/AnalyticsManager.h"

namespace tarnwick
{

namespace
{
void reportOnlineError(const std::string& name, const std::string& text)
{
    if (AnalyticsManager* analytics = AnalyticsManager::Instance())
        analytics->LogNonCrashingError(name, text);
}
} // namespace

MultiplayerLoginManager::MultiplayerLoginManager() = default;
MultiplayerLoginManager::~MultiplayerLoginManager() = default;

void MultiplayerLoginManager::OnEnabled()
{
    if (GlobalEventManager* events = GlobalEventManager::Instance())
        events->AddEventListener(GlobalEvents::ExitGame, this, &MultiplayerLoginManager::LogOut);
}

void MultiplayerLoginManager::OnDestroyed()
{
    // _pendingSave is set while a save waits or is under way. The empty save has no manager: its
    // answer triggers no retry, and writeBlockList asks the program to wait for the request when
    // it ends.
    if (_pendingSave)
        saveBlockListNow({});
}

std::string MultiplayerLoginManager::GetLocalPlayFabIDForUpgrades() const
{
    return GameModeManager::UsesMultiplayerUpgrades() ? GetLocalPlayFabID() : "";
}

void MultiplayerLoginManager::OnLoggedIn(std::string playFabID)
{
    login().IsLoggedIn = true;
    login().PlayFabID = std::move(playFabID);
}

// --- Logging in ---

void MultiplayerLoginManager::AuthorizeWithPlayfab(bool)
{
    using Build = GameVersionManager;
    if (Build::IsMultiplayerServerBuild())
        return; // a server has no player of its own
    if (Build::IsItchBuild())
        return DispatchEvent(GlobalEvents::PlayfabLoginFail); // that store has no player accounts
    try
    {
        _steamAuthTicketVerifier = std::make_unique<SteamAuthTicketVerifier>();
        _isLoggingIn = true;
        // The answer can arrive after this manager is gone. The Ref is then null, but the handlers
        // still update the shared login data and dispatch their events.
        _steamAuthTicketVerifier->LogIn(
            [self = Ref(this)](const BackendAnswer& answer)
            {
                if (self)
                    self->_isLoggingIn = false;
                answer.HasFailed() ? onLoginFailed(self, answer) : onLoginSuccess(self, answer);
            });
    }
    catch (const SteamAuthTicketVerifier::NoTicket& reason)
    {
        _isLoggingIn = false;
        TheLog().Message(std::string("Not logged in: ") + reason.what());
        DispatchEvent(GlobalEvents::PlayfabLoginFail); // others may be waiting for either event
        tellOfError(reason.TextID);
    }
}

void MultiplayerLoginManager::LogOut()
{
    if (_steamAuthTicketVerifier)
        _steamAuthTicketVerifier->LogOut();
}

void MultiplayerLoginManager::CheckForBan(Callback<bool> whenKnown)
{
    const auto onAnswer = [whenKnown = std::move(whenKnown)](const BackendAnswer& answer)
    {
        const bool isBanned = answer.Error == BackendError::AccountBanned;
        // An answer without a ban, such as a connection error, does not clear a ban that is
        // already known, although whenKnown then gets false.
        login().IsBanned |= isBanned;
        if (isBanned)
            readBanDetails(answer);
        whenKnown(isBanned);
    };
    Backend::Call("GetUserReadOnlyData", Backend::Fields({{"Keys", Backend::Texts({"banOrWarningMessage"})}}),
                  Backend::WhenDone(onAnswer));
}

void MultiplayerLoginManager::tellOfError(const std::string& textID)
{
    if (GlobalEventManager* events = GlobalEventManager::Instance(); events && LocalizationManager::Instance())
        events->Dispatch(
            GlobalEvents::MultiplayerLoginError,
            {LocalizedStrings::CONNECTION_PROBLEM(), LocalizationManager::Instance()->GetTranslatedString(textID), {}});
}

void MultiplayerLoginManager::onLoginSuccess(const Ref<MultiplayerLoginManager>& self, const BackendAnswer& answer)
{
    const std::string id = answer.Text({"PlayFabId"}).value_or("");
    // An id alone is not enough, because later calls need the ticket too. If either is missing,
    // the login is treated as failed.
    if (id.empty() || !Backend::IsLoggedIn())
        return onLoginFailed(self, {.Error = BackendError::ConnectionError,
                                    .ErrorName = EnumName(BackendError::ConnectionError),
                                    .ErrorMessage = "the backend did not return a player id"});
    login().IsLoggedIn = true;
    login().IsBanned = false; // the backend does not let banned players in
    login().PlayFabID = id;
    loadBlockList();
}

void MultiplayerLoginManager::onLoginFailed(const Ref<MultiplayerLoginManager>& self, const BackendAnswer& answer)
{
    // The login data and the error code are set before PlayfabLoginFail is dispatched, so that its
    // listeners can read them.
    login().IsBanned = answer.Error == BackendError::AccountBanned;
    login().IsLoggedIn = false;
    Backend::SetTicket({}); // with an old ticket, the player would still count as logged in
    if (self)
    {
        self->_loginFailErrorCode = answer.Error;
        self->_loginFailureErrorDetails = answer.ErrorMessage;
    }
    DispatchEvent(GlobalEvents::PlayfabLoginFail);
    if (login().IsBanned)
        readBanDetails(answer);
    tellOfError(LocalizedStrings::ID_CONNECTION_ERROR_NO_CONNECTION);
    reportOnlineError("PlayfabLoginFail", answer.ErrorText());
    TheLog().Message(
        (GameVersionManager::IsSteamBuild() ? "Steam Ticket Failure Response: " : "Ticket Failure Response: ") +
        answer.ErrorText());
}

/// There is one entry for each ban: its reason and its end. The reason is a BanOrWarningMessage if the backend's
/// operators wrote it.
void MultiplayerLoginManager::readBanDetails(const BackendAnswer& answer)
{
    try
    {
        if (answer.ErrorDetails.empty())
            throw std::runtime_error("there are none");
        const auto& [reason, ends] = answer.ErrorDetails.front();
        PlayFabPlayerDataManager* players = PlayFabPlayerDataManager::Instance();
        if (!reason.starts_with('{') || ends.empty() || !players)
            return;
        auto ban = std::make_shared<BanOrWarningMessage>();
        ReadRecord(App::Current().Types, reason, *ban, {.Depth = 4, .Characters = 10'000, .Values = 100});
        ban->IsWarning = false;
        // 0 days stands for a permanent ban in GetTranslatedBanMessage. For other bans, NumDays
        // stays as the record gave it, and an end that is no date discards the message.
        if (ends.front() == PlayFabPermabanTimeString)
            ban->NumDays = 0;
        else if (ban->BanDateTime = ends.front(); !ReadTime(ban->BanDateTime))
            throw std::runtime_error("'" + ban->BanDateTime + "' is no date");
        players->SetBanOrWarningMessage(std::move(ban));
        DispatchEvent(GlobalEvents::PlayfabPlayerBanOrWarningFound);
    }
    catch (const std::exception& error)
    {
        reportOnlineError("Parsing ban details", error.what());
    }
}

// --- The block list ---

BlockListData* MultiplayerLoginManager::GetLocalPlayerBlockList()
{
    // Null while no list has been stored. Edits through this pointer are noted and sent when
    // UpdateLocalPlayerBlockList is called.
    return login().BlockList ? &*login().BlockList : nullptr;
}

const BlockListData* MultiplayerLoginManager::GetLocalPlayerBlockList() const
{
    return login().BlockList ? &*login().BlockList : nullptr;
}

void MultiplayerLoginManager::loadBlockList()
{
    TheLog().Message("MultiplayerLoginManager - Retriving block list. ");
    BlockListData::Request(login().PlayFabID,
                           [](const BackendAnswer&, std::optional<BlockListData> list)
                           {
                               TheLog().Message(list ? "MultiplayerLoginManager - Block list retrieved. "
                                                     : "MultiplayerLoginManager - Error retrieving block list. ");
                               // Remembers that the stored list is unknown, so that
                               // saveBlockListNow reads it again before writing. Until then, the
                               // player has an empty list plus the unsaved changes, and the login
                               // still counts as a success.
                               login().IsBlockListMissing = !list;
                               useBlockList(std::move(list).value_or(BlockListData()));
                               // The last scene may have failed to save its changes, or may have saved them after this
                               // list was read.
                               if (MultiplayerLoginManager* self = Instance(); self && !login().Unsaved.empty())
                                   self->UpdateLocalPlayerBlockList(false, 3);
                               DispatchEvent(GlobalEvents::PlayfabLoginSuccess);
                           });
}

// Applies the unsaved changes to a list from the backend and makes it the current one. In Unsaved,
// an id with an entry was added and one without was removed: stored A and B, with B removed and C
// added, give A and C.
void MultiplayerLoginManager::useBlockList(BlockListData list)
{
    Login& own = login();
    for (const auto& [id, entry] : own.Unsaved)
        if (!entry)
            std::erase_if(list.BlockList, [&id](const auto& each) { return each.PlayfabId == id; });
        else if (!list.Has(id))
            list.BlockList.push_back(*entry);
    // Known has to match the merged list, because noteBlockListChanges finds a removal only among
    // the known ids.
    own.Known.clear();
    for (const BlockListData::Entry& entry : list.BlockList)
        own.Known.insert(entry.PlayfabId);
    own.BlockList = std::move(list);
}

// Compares the current list, which has to exist, with the ids in Known. If Known holds A and B and
// the list A and C, then C is noted as added and B as removed. A later change to the same player
// replaces the earlier one; a new DisplayName alone is not noted.
void MultiplayerLoginManager::noteBlockListChanges()
{
    Login& own = login();
    std::set<std::string> present;
    for (const BlockListData::Entry& entry : own.BlockList->BlockList)
    {
        present.insert(entry.PlayfabId);
        if (!own.Known.contains(entry.PlayfabId))
            own.Unsaved[entry.PlayfabId] = entry;
    }
    for (const std::string& id : own.Known)
        if (!present.contains(id))
            own.Unsaved[id].reset();
    own.Known = std::move(present);
}

// Replaces a save that is still waiting, so changes in quick succession end in one request. Called
// with 3 retries, it leads to at most three attempts, with 3, 2 and 1 left; the call after the
// last failure gets 0 and stops.
void MultiplayerLoginManager::UpdateLocalPlayerBlockList(bool instant, int retries)
{
    _waitBeforeSaving.Stop();
    _pendingSave = 0;
    if (!login().BlockList)
        return;
    // Comes before the check of the retries, so that changes remain in Unsaved for a later save or
    // login even when no attempts are left.
    noteBlockListChanges();
    if (retries < 1)
        return;
    _pendingSave = ++_lastSave;
    const Save save{Ref(this), _pendingSave, retries};
    if (instant)
        saveBlockListNow(save);
    else
        _waitBeforeSaving = Start(saveBlockListLater(save));
}

// Takes the save by value, because the caller's variable is gone when the wait ends.
Routine MultiplayerLoginManager::saveBlockListLater(Save save)
{
    co_await Seconds(SecondsBeforeSaving);
    saveBlockListNow(save);
}

// If the stored list could not be read before, writing now would replace it with a list that lacks
// its entries. So it is read and merged first; if that request fails too, it counts as a used
// attempt.
void MultiplayerLoginManager::saveBlockListNow(const Save& save)
{
    if (!login().IsBlockListMissing)
        return writeBlockList(save);
    BlockListData::Request(login().PlayFabID,
                           [save](const BackendAnswer& answer, std::optional<BlockListData> list)
                           {
                               if (answer.HasFailed())
                                   return onBlockListSaved(save, answer);
                               // An invalid list cannot be read by anyone, so it can be replaced.
                               useBlockList(std::move(list).value_or(BlockListData()));
                               login().IsBlockListMissing = false;
                               writeBlockList(save);
                           });
}

void MultiplayerLoginManager::writeBlockList(const Save& save)
{
    const std::string text = WriteRecord(App::Current().Types, *login().BlockList, RecordStyle::Plain);
    // Keeps the changes as they were when the request was sent. If a player is blocked, and
    // unblocked before the answer, the noted change is now a removal while the sent one was an
    // addition, so it stays in Unsaved for the next save.
    const auto onAnswer = [save, written = login().Unsaved](const BackendAnswer& answer)
    {
        if (!answer.HasFailed())
            std::erase_if(login().Unsaved,
                          [&written](const auto& change)
                          {
                              const auto same = written.find(change.first);
                              return same != written.end() && same->second.has_value() == change.second.has_value();
                          });
        onBlockListSaved(save, answer);
    };
    Backend::Call("UpdateUserData",
                  Backend::Fields({{"Data", Backend::Fields({{BlockListData::BLOCK_LIST_KEY, Node::Of(text)}})},
                                   {"Permission", Node::Of(std::string("Public"))}}),
                  Backend::WhenDone(onAnswer), !save.Manager);
}

void MultiplayerLoginManager::onBlockListSaved(const Save& save, const BackendAnswer& answer)
{
    if (!answer.HasFailed())
        TheLog().Message("Successfully updated user block list");
    else
        TheLog().Warning(Format("Error updating user block list (retries: {0}): {1} - {2}", save.AttemptsLeft - 1,
                                answer.ErrorName, answer.ErrorMessage));
    // A newer save has another number and takes care of its own retries, so the answer to an older
    // one ends here.
    if (!save.Manager || save.Manager->_pendingSave != save.Number)
        return;
    save.Manager->_pendingSave = 0;
    if (answer.HasFailed())
        save.Manager->UpdateLocalPlayerBlockList(false, save.AttemptsLeft - 1);
}

} // namespace tarnwick
