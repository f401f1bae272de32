#pragma once
#include "engine/world/Callback.h"

namespace tarnwick
{

/// Leads the invitations of friends into a game, where a platform has a service for those. Ours has none.
class InviteBridge
{
public:
    /// Letters of a code.
    static constexpr int INVITE_CODE_LENGHT = 4;

    /// Makes the two notices below anew: whoever listened belongs to the scene before.
    static void Initialize();
    /// What a friend's game turned out to be.
    static Signal<>& OnFailedToJoinRoomFull();
    static Signal<>& OnFailedToJoinRoomPlayFabError();
    /// The platform says that a friend waits.
    static void onInviteRecieved();
};

} // namespace tarnwick
