#pragma once

#include "engine/world/App.h"
#include "ui/menus/InteractableBehaviour.h"

namespace tarnwick
{

/// The screen after a human has escaped.
class GhostWinUI : public InteractableBehaviour
{
public:
    /// Wants the pointer while it is active; may be none.
    Ref<Object> ContinuePanel;
};

} // namespace tarnwick
