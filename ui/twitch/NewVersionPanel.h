#pragma once

#include "core/foundation/Unfinished.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// Says that a newer version is out.
class NewVersionPanel : public GamePanel
{
public:
    void ShowIfNewerVersion() { NotYet(); }
};

} // namespace tarnwick
