#pragma once

#include "core/foundation/Unfinished.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// The server is lost.
class ServerDisconnectedScreen : public GamePanel
{
public:
    void Show() { NotYet(); }
};

} // namespace tarnwick
