#pragma once

#include "core/foundation/Unfinished.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class MultiplayerKillEvent;
class MultiplayerPlayerInfoLabel;

/// Who has just beaten whom.
class KillFeedUI : public GamePanel
{
public:
    void Show() { NotYet(); }
    /// Beside the victim's row of the list of players, while that is open.
    void CreateKillFeedItemForPlayerInfoLabel(const MultiplayerPlayerInfoLabel& /*playerLabel*/,
                                              const MultiplayerKillEvent& /*killEvent*/)
    {
        NotYet();
    }
};

} // namespace tarnwick
