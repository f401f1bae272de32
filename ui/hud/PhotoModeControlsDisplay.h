#pragma once

#include "core/foundation/Unfinished.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// What the keys do in photo mode.
class PhotoModeControlsDisplay : public GamePanel
{
public:
    void SetVisibility(bool /*visible*/) { NotYet(); }
};

} // namespace tarnwick
