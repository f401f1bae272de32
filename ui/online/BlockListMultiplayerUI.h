#pragma once

#include "core/foundation/Unfinished.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// The players of the match, to be blocked or reported.
class BlockListMultiplayerUI : public GamePanel
{
public:
    void Show() { NotYet(); }
    bool HasEntryOptionsVisible() const
    {
        NotYet();
        return false;
    }
    void HideAllEntryOptions() { NotYet(); }
};

} // namespace tarnwick
