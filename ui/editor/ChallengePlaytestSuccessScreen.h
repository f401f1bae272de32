#pragma once

#include "core/foundation/Unfinished.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// A challenge that was tried out is won.
class ChallengePlaytestSuccessScreen : public GamePanel
{
public:
    void Show() { NotYet(); }
};

} // namespace tarnwick
