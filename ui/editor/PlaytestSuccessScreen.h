#pragma once

#include "core/foundation/Unfinished.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// A level that was tried out is won.
class PlaytestSuccessScreen : public GamePanel
{
public:
    void Show() { NotYet(); }
};

} // namespace tarnwick
