#pragma once

#include "core/foundation/Unfinished.h"
#include "ui/menus/InteractableBehaviour.h"

namespace tarnwick
{

/// The displays of last bot standing.
class BattleRoyaleUI : public InteractableBehaviour
{
public:
    Ref<Object> WaitingRoomLabel;

    void Show() { NotYet(); }
    bool ShouldEnableMouseCursor() const
    {
        NotYet();
        return false;
    }
    bool IsResultScreenVisible() const
    {
        NotYet();
        return false;
    }
    void ShowResultScreen() { NotYet(); }
};

} // namespace tarnwick
