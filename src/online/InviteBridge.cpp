/*
 * Provides the signals for invitations that fail and the reaction to an invitation that arrives.
 * Both signals live in one object that the App keeps, so the static methods here share it without
 * an InviteBridge instance.
 */
#include "online/InviteBridge.h"
#include "core/foundation/GameVersionManager.h"
#include "core/localization/LocalizedStrings.h"
#include "engine/base/Text.h"
#include "ui/GameUIRoot.h"
#include "ui/menus/MessageMenu.h"

namespace tarnwick
{

namespace
{
struct FailedInvitations
{
    Signal<> RoomFull, BackendError;
};
FailedInvitations& failedInvitations() { return App::Current().Kept<FailedInvitations>(); }
} // namespace

// Assigning a new object drops the listeners connected so far, so this has to run before those of
// the new scene connect.
void InviteBridge::Initialize() { failedInvitations() = {}; }
Signal<>& InviteBridge::OnFailedToJoinRoomFull() { return failedInvitations().RoomFull; }
Signal<>& InviteBridge::OnFailedToJoinRoomPlayFabError() { return failedInvitations().BackendError; }

void InviteBridge::onInviteRecieved()
{
    const GameUIRoot* root = GameUIRoot::Instance();
    if (!root)
        return TheLog().Error("GameUIRoot.Instance is null");
    root->MessageMenu->Show({.Title = LocalizedStrings::JOINING_INVITED_GAME(),
                             .Description = LocalizedStrings::CONNECTING(),
                             .OutlineColor = Colour(0, 0, 1),
                             .ButtonLayout = MessageMenu::ButtonLayout::NoButton});
    root->MessageMenu->Hide(MessageMenu::PressedButton::None);
    TheLog().Warning(
        Format("OnInviteRecieved is not Implemented for this platform: {0}", GameVersionManager::GetPlatformName()));
}

} // namespace tarnwick
