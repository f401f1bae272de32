#pragma once

#include "core/foundation/Unfinished.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// Names the viewer who has bought the player a clone.
class TwitchCloneCreatedUI : public GamePanel
{
public:
    void Show(const std::string& /*username*/, int /*numClones*/, int /*maxClones*/) { NotYet(); }
};

} // namespace tarnwick
