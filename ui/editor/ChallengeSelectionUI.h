#pragma once

#include "core/foundation/Unfinished.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// The list of challenges.
class ChallengeSelectionUI : public GamePanel
{
public:
    void Show(bool /*isCoop*/, bool /*isPrivateCoop*/) { NotYet(); }
    void OnExitButtonClicked() { NotYet(); }
};

} // namespace tarnwick
