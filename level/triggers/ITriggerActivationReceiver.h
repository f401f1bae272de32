#pragma once
#include <string>

namespace tarnwick
{

/// A component that does something when a trigger zone activates. It binds itself at its start, through
/// AIManager::AddReceiverToTriggerZones.
class ITriggerActivationReceiver
{
public:
    virtual ~ITriggerActivationReceiver() = default;
    virtual void ActivateFromTrigger(const std::string& zoneID) = 0;
    /// Among the receivers of one zone, higher ones are called first.
    virtual int GetTriggerPriority() const { return 0; }
};

} // namespace tarnwick
