#pragma once

#include "core/foundation/Unfinished.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// The crash that the fourth chapter plays at.
class Chapter4BluescreenMessageUI : public GamePanel
{
public:
    /// Calls when the player has closed it.
    void Show(const Callback<>& completeCallback)
    {
        NotYet();
        completeCallback();
    }
};

} // namespace tarnwick
