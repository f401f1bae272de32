#pragma once
#include <string>

namespace tarnwick
{

/// A component that reacts to the activation of a trigger zone. It registers itself at its start, through
/// AIManager::AddReceiverToTriggerZones.
class ITriggerActivationReceiver
{
public:
    virtual ~ITriggerActivationReceiver() = default;
    virtual void ActivateFromTrigger(const std::string& zoneID) = 0;
    /// Receivers of the same zone are called in descending order of priority.
    virtual int GetTriggerPriority() const { return 0; }
};

} // namespace tarnwick
