#pragma once
#include "level/triggers/LevelEditorBaseTrigger.h"
#include "level/triggers/ZoneReceiver.h"

// Zones know only those of their own level. These two carry an activation over to a level that stands beside it.
namespace tarnwick
{

/// Says a name when one of its zones activates.
class CrossSceneTriggerDispatcher : public Component, public ZoneReceiver
{
public:
    /// Ids of its zones, with commas.
    std::string DispatchFor;
    std::string CrossSceneTriggerID;

    static void Describe(TypeOf<CrossSceneTriggerDispatcher>& type);
    void Dispatch();

    void ActivateFromTrigger(const std::string&) override { Dispatch(); }
    bool IsOptionSelected(const std::string& option, const std::string&) override
    {
        return listsZone(DispatchFor, option);
    }
    bool HasOptions(const std::string& fieldName) override { return fieldName == "DispatchFor"; }
    void OnStarted() override { bindToZones(DispatchFor); }
};

/// Fires when its name is said.
class CrossSceneTriggerReceiver : public LevelEditorBaseTrigger
{
public:
    std::string CrossSceneTriggerID;

    static void Describe(TypeOf<CrossSceneTriggerReceiver>& type);

protected:
    void addEventListeners() override;

private:
    void onCrossSceneTriggerDispatched(std::string crossSceneTriggerID);
};

/// Makes a thing of which there is one for the whole run of the program, through all scenes; in place of itself.
class CrossSceneIntantiator : public Component
{
public:
    std::string UniqueName;
    Ref<Object> TemplateToInstantiate;

    static void Describe(TypeOf<CrossSceneIntantiator>& type);
    void OnCreated() override;
};

} // namespace tarnwick
