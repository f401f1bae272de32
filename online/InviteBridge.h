#pragma once
#include "core/foundation/Unfinished.h"

namespace tarnwick
{

/// Leads the invitations of friends into a game.
class InviteBridge
{
public:
    static void Initialize() { NotYet(); }
};

} // namespace tarnwick
