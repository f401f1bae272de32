#pragma once
#include "level/triggers/LevelEditorBaseTrigger.h"
#include "level/triggers/ZoneReceiver.h"
#include <set>

// Zones without a place: they fire as other zones tell them to.
namespace tarnwick
{

/// Fires when each of its zones has.
class AndTrigger : public LevelEditorBaseTrigger, public ZoneReceiver
{
public:
    /// Ids with commas. With one that stands there twice, or is empty, it never fires.
    std::string InputTriggers;
    /// Each of them has to fire anew for the next time. Else any of them is enough from then on.
    bool ResetAfterActivation = false;

    static void Describe(TypeOf<AndTrigger>& type);
    void ActivateFromTrigger(const std::string& zoneID) override;
    std::vector<ToggleListOption> GetOptions(const std::string&) override { return allZonesBut(ZoneID); }
    bool IsOptionSelected(const std::string& option, const std::string&) override
    {
        return listsZone(InputTriggers, option);
    }
    bool HasOptions(const std::string& fieldName) override { return fieldName == "InputTriggers"; }
    void OnStarted() override;

private:
    std::set<std::string> _seenTriggers;
    size_t _triggerCount = 0;
};

/// Fires when any of its zones does.
class OrTrigger : public LevelEditorBaseTrigger, public ZoneReceiver
{
public:
    std::string InputTriggers;

    static void Describe(TypeOf<OrTrigger>& type);
    void ActivateFromTrigger(const std::string& zoneID) override;
    std::vector<ToggleListOption> GetOptions(const std::string&) override { return allZonesBut(ZoneID); }
    bool IsOptionSelected(const std::string& option, const std::string&) override
    {
        return listsZone(InputTriggers, option);
    }
    bool HasOptions(const std::string& fieldName) override { return fieldName == "InputTriggers"; }
    void OnStarted() override;
};

/// Fires some time after each of its zones' activations. Every peer counts by itself.
class TriggerDelay : public LevelEditorBaseTrigger, public ZoneReceiver
{
public:
    std::string StartTriggers;
    /// Seconds.
    float TimeToWait = 0;

    static void Describe(TypeOf<TriggerDelay>& type);
    void ActivateFromTrigger(const std::string& zoneID) override;
    bool IsOptionSelected(const std::string& option, const std::string&) override
    {
        return listsZone(StartTriggers, option);
    }
    bool HasOptions(const std::string& fieldName) override { return fieldName == "StartTriggers"; }
    void OnStarted() override;

private:
    Routine waitThenTrigger();
};

/// Fires by chance: some time after one of its zones, and then again and again until another one stops it.
class RandomDelayTrigger : public LevelEditorBaseTrigger, public ZoneReceiver
{
public:
    std::string StartTriggers, StopTriggers;
    /// Seconds.
    float MinTimeToWait = 0, MaxTimeToWait = 0;
    bool Looping = false;

    static void Describe(TypeOf<RandomDelayTrigger>& type);
    void ActivateFromTrigger(const std::string& zoneID) override;
    bool IsOptionSelected(const std::string& option, const std::string& fieldName) override;
    bool HasOptions(const std::string& fieldName) override
    {
        return fieldName == "StartTriggers" || fieldName == "StopTriggers";
    }
    void OnStarted() override;
    void OnFrame() override;

private:
    void startWaiting();

    bool _isWaitingToActivate = false;
    float _timeToWait = 0;
};

} // namespace tarnwick
