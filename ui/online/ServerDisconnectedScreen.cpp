#include "ui/online/ServerDisconnectedScreen.h"

#include "core/foundation/SceneTransitionManager.h"
#include "engine/ui/Label.h"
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
    Self().SetActive(true);
    if (!Backend::IsLoggedIn())
        return giveReason(false);
    // A server also drops players who have been banned.
    Heading->Text = Translated("serverDisconnected");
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
    Heading->Text = Translated(isBanned ? "Banned from Multiplayer!" : "serverDisconnected");
    Reason->Text = hasDetails ? ban->GetTranslatedBanMessage()
                              : Translated(isBanned ? "bannedMessageGeneric" : "serverDisconnectedText");
}

void ServerDisconnectedScreen::OnMainMenuClicked()
{
    SceneTransitionManager::Instance()->DisconnectAndExitToMainMenu();
}

} // namespace tarnwick
