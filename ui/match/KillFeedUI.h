#pragma once

#include "core/foundation/Unfinished.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// Who has just beaten whom.
class KillFeedUI : public GamePanel
{
public:
    void Show() { NotYet(); }
};

} // namespace tarnwick
