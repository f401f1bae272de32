#include "ui/online/ServerDisconnectedScreen.h"

#include "core/foundation/SceneTransitionManager.h"
#include "engine/session/Session.h"
#include "engine/ui/Label.h"
#include "modes/MatchLeader.h"
#include "online/Backend.h"
#include "online/BanOrWarningMessage.h"
#include "online/MultiplayerLoginManager.h"
#include "online/PlayFabPlayerDataManager.h"
#include "ui/widgets/MenuHelpers.h"

namespace tarnwick
{

void ServerDisconnectedScreen::Describe(TypeOf<ServerDisconnectedScreen>& type)
{
    using T = ServerDisconnectedScreen;
    type.Field("Heading", &T::Heading);
    type.Field("Reason", &T::Reason);
    type.Method("OnMainMenuClicked", &T::OnMainMenuClicked);
}

void ServerDisconnectedScreen::Show()
{
    // A server that closes says goodbye. A broken line is silent for much longer before it is given up.
    constexpr float longestPause = 5; // seconds
    const MatchLeader* match = MatchLeader::Instance();
    const bool hasServerClosed = match && match->IsServerClosing() && TheSession().Silence() < longestPause;
    _end = hasServerClosed ? "matchClosed" : "serverDisconnected";
    Self().SetActive(true);
    if (!Backend::IsLoggedIn())
        return giveReason(false);
    // A server also drops players who have been banned.
    Heading->Text = Translated(_end);
    Reason->Text = "";
    _patience = Start(giveReasonWithoutAnswer());
    MultiplayerLoginManager::CheckForBan({*this, [this](bool isBanned)
                                          {
                                              _patience.Stop();
                                              giveReason(isBanned);
                                          }});
}

Routine ServerDisconnectedScreen::giveReasonWithoutAnswer()
{
    constexpr double patience = 1.5;
    co_await RealSeconds(patience);
    giveReason(false);
}

void ServerDisconnectedScreen::giveReason(bool isBanned)
{
    const BanOrWarningMessage* ban =
        isBanned ? PlayFabPlayerDataManager::Instance()->GetBanOrWarningMessage() : nullptr;
    const bool hasDetails = ban && !ban->IsWarning;
    Heading->Text = Translated(isBanned ? "Banned from Multiplayer!" : _end);
    Reason->Text =
        hasDetails ? ban->GetTranslatedBanMessage() : Translated(isBanned ? "bannedMessageGeneric" : _end + "Text");
}

void ServerDisconnectedScreen::OnMainMenuClicked()
{
    SceneTransitionManager::Instance()->DisconnectAndExitToMainMenu();
}

} // namespace tarnwick
