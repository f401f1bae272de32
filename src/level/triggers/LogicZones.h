#pragma once
#include "level/triggers/LevelEditorBaseTrigger.h"
#include "level/triggers/ZoneReceiver.h"
#include <set>

// Zones without a volume. They fire in response to other zones.
namespace tarnwick
{

/// Fires when all of its input zones have fired. Zones that the author has deleted do not count.
class AndTrigger : public LevelEditorBaseTrigger, public ZoneReceiver
{
public:
    /// Ids, separated by commas. If there is a duplicate among them, the zone never fires.
    std::string InputTriggers;
    /// If true, all inputs have to fire again before the next activation. Otherwise, after the first activation, any
    /// single input is enough.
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
    size_t _triggerCount = 0; ///< inputs that exist
};

/// Fires when any of its input zones fires.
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

/// Fires some time after each activation of its input zones.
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

/// Fires after a random time: once after an input zone has fired, or repeatedly until another zone stops it.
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
