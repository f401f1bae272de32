#pragma once
#include "level/triggers/LevelEditorBaseTrigger.h"
#include "level/triggers/ZoneReceiver.h"

// Zones can only refer to zones of their own level. These two classes pass an activation on to another level that is
// loaded at the same time.
namespace tarnwick
{

/// Broadcasts a name when one of its zones activates.
class CrossSceneTriggerDispatcher : public Component, public ZoneReceiver
{
public:
    /// The ids of its zones, separated by commas.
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

/// Fires when its name is broadcast.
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

/// Replaces itself by an object that is created only once per run of the program and survives all scene changes.
class CrossSceneIntantiator : public Component
{
public:
    std::string UniqueName;
    Ref<Object> TemplateToInstantiate;

    static void Describe(TypeOf<CrossSceneIntantiator>& type);
    void OnCreated() override;
};

} // namespace tarnwick
