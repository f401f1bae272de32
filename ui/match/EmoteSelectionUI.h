#pragma once

#include "core/foundation/Unfinished.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// The wheel of emotes.
class EmoteSelectionUI : public GamePanel
{
public:
    void Show() { NotYet(); }
};

} // namespace tarnwick
