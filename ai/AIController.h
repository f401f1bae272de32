#pragma once
#include "core/foundation/Unfinished.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// Drives its robot by the same keys as a player while it is enabled.
class AIController : public Component
{
public:
    /// The robot has died.
    virtual void OnDeath() { NotYet(); }
    void SetWaitingOnTrigger(bool value) { _isWaitingOnTrigger = value; }
    bool IsWaitingOnTrigger() const { return _isWaitingOnTrigger; }

private:
    bool _isWaitingOnTrigger = false;
};

} // namespace tarnwick
