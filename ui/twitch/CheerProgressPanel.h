#pragma once
#include "core/foundation/Unfinished.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// How near the cheers are to the next award.
class CheerProgressPanel : public GamePanel
{
public:
    void Show() { NotYet(); }
};

} // namespace tarnwick
