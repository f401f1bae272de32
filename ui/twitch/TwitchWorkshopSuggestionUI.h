#pragma once

#include "core/foundation/Unfinished.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// A level that a viewer suggests, for the player to take or turn down.
class TwitchWorkshopSuggestionUI : public GamePanel
{
public:
    void Initialize() { NotYet(); }
};

} // namespace tarnwick
