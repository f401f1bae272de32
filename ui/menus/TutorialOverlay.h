#pragma once
#include "core/foundation/Unfinished.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// Shows how something is done, while the game stands still.
class TutorialOverlay : public Component
{
public:
    void Show() { NotYet(); }
};

} // namespace tarnwick
