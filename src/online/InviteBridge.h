#pragma once
#include "engine/world/Callback.h"

namespace tarnwick
{

/// Turns friends' invitations into a game on platforms that have a service for them. The current platform has none.
class InviteBridge
{
public:
    /// The number of characters in a code.
    static constexpr int INVITE_CODE_LENGHT = 4;

    /// Replaces the two signals below, because their listeners belong to the previous scene.
    static void Initialize();
    /// Emitted if a friend's game cannot be joined.
    static Signal<>& OnFailedToJoinRoomFull();
    static Signal<>& OnFailedToJoinRoomPlayFabError();
    /// Called when the platform reports an invitation from a friend.
    static void onInviteRecieved();
};

} // namespace tarnwick
