#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "level/triggers/ZoneReceiver.h"

namespace tarnwick
{

/// Base of placed objects that do a single thing when any of their zones activates, on every peer.
class SimpleTriggerReceiver : public Component, public ZoneReceiver
{
public:
    /// The ids of its zones, separated by commas.
    std::string ActivationTriggers;

    static void Describe(TypeOf<SimpleTriggerReceiver>& type);

    void ActivateFromTrigger(const std::string&) override { activateFromTrigger(); }
    std::vector<ToggleListOption> GetOptions(const std::string& fieldName) override;
    bool IsOptionSelected(const std::string& option, const std::string& fieldName) override;
    bool HasOptions(const std::string& fieldName) override { return fieldName == "ActivationTriggers"; }
    void OnStarted() override { bindToZonesInPlay(ActivationTriggers); }

protected:
    virtual void activateFromTrigger() {}
};

} // namespace tarnwick
