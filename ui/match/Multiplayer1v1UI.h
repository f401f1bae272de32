#pragma once

#include "core/foundation/Unfinished.h"
#include "ui/menus/InteractableBehaviour.h"

namespace tarnwick
{

/// The displays of a duel.
class Multiplayer1v1UI : public InteractableBehaviour
{
public:
    Ref<Object> PlayerStatsPanel;

    void Show() { NotYet(); }
    bool ShouldEnableMouseCursor() const
    {
        NotYet();
        return false;
    }
};

} // namespace tarnwick
