#pragma once

#include "core/foundation/Unfinished.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// A challenge is won.
class ChallengeCompleteScreen : public GamePanel
{
public:
    void Show(bool /*hasBeatenChallengeBefore*/) { NotYet(); }
};

} // namespace tarnwick
