#pragma once

#include "core/foundation/Unfinished.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// The crash that the fourth chapter plays at.
class Chapter4BluescreenMessageUI : public GamePanel
{
public:
    void Show() { NotYet(); }
};

} // namespace tarnwick
