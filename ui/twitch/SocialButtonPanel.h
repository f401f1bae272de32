#pragma once

#include "core/foundation/Unfinished.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// The title screen's news of the community.
class SocialButtonPanel : public GamePanel
{
public:
    void HideOnStartup() { NotYet(); }
};

} // namespace tarnwick
