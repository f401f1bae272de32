/*
 * Turns the activations of other zones into new ones: after all inputs, after any input, or after
 * a fixed or random wait. In play, OnStarted binds the id lists to the zones, which then reach the
 * object through ActivateFromTrigger. The result leaves through triggerAllReceiversAndEnemies,
 * either within that call or later, from a routine or OnFrame.
 */
#include "level/triggers/LogicZones.h"
#include "engine/world/App.h"

namespace tarnwick
{

void AndTrigger::Describe(TypeOf<AndTrigger>& type)
{
    type.Base<LevelEditorBaseTrigger>();
    type.Field("InputTriggers", &AndTrigger::InputTriggers).IncludeInLevelEditor();
    type.Field("ResetAfterActivation", &AndTrigger::ResetAfterActivation).IncludeInLevelEditor();
}

void AndTrigger::OnStarted()
{
    LevelEditorBaseTrigger::OnStarted();
    _triggerCount = bindToZonesInPlay(InputTriggers);
}

void AndTrigger::ActivateFromTrigger(const std::string& zoneID)
{
    // Inputs that fire while this object is inactive are not remembered and have to fire again.
    if (!Self().IsActive())
        return;
    // A set, so an input that fires twice counts once: with three inputs, A, A, B leaves the size
    // at 2 and the zone still waits for C.
    _seenTriggers.insert(zoneID);
    if (_seenTriggers.size() != _triggerCount)
        return;
    if (ResetAfterActivation) // first, because a receiver may activate an input again
        _seenTriggers.clear();
    triggerAllReceiversAndEnemies(false);
}

void OrTrigger::Describe(TypeOf<OrTrigger>& type)
{
    type.Base<LevelEditorBaseTrigger>();
    type.Field("InputTriggers", &OrTrigger::InputTriggers).IncludeInLevelEditor();
}

void OrTrigger::OnStarted()
{
    LevelEditorBaseTrigger::OnStarted();
    bindToZonesInPlay(InputTriggers);
}

void OrTrigger::ActivateFromTrigger(const std::string&)
{
    if (Self().IsActive())
        triggerAllReceiversAndEnemies(false);
}

void TriggerDelay::Describe(TypeOf<TriggerDelay>& type)
{
    type.Base<LevelEditorBaseTrigger>();
    type.Field("StartTriggers", &TriggerDelay::StartTriggers).IncludeInLevelEditor();
    type.Field("TimeToWait", &TriggerDelay::TimeToWait).IncludeInLevelEditor();
}

void TriggerDelay::OnStarted()
{
    LevelEditorBaseTrigger::OnStarted();
    bindToZonesInPlay(StartTriggers);
}

void TriggerDelay::ActivateFromTrigger(const std::string&)
{
    // Each activation starts a wait of its own: with TimeToWait 2, inputs at seconds 0 and 1 fire
    // the zone at about 2 and 3.
    if (Self().IsActive())
        Start(waitThenTrigger());
}

Routine TriggerDelay::waitThenTrigger()
{
    co_await Seconds(TimeToWait);
    triggerAllReceiversAndEnemies(false);
}

void RandomDelayTrigger::Describe(TypeOf<RandomDelayTrigger>& type)
{
    type.Base<LevelEditorBaseTrigger>();
    type.Field("StartTriggers", &RandomDelayTrigger::StartTriggers).IncludeInLevelEditor();
    type.Field("StopTriggers", &RandomDelayTrigger::StopTriggers).IncludeInLevelEditor();
    type.Field("MinTimeToWait", &RandomDelayTrigger::MinTimeToWait).IncludeInLevelEditor();
    type.Field("MaxTimeToWait", &RandomDelayTrigger::MaxTimeToWait).IncludeInLevelEditor();
    type.Field("Looping", &RandomDelayTrigger::Looping).IncludeInLevelEditor();
}

void RandomDelayTrigger::OnStarted()
{
    LevelEditorBaseTrigger::OnStarted();
    bindToZonesInPlay(StartTriggers);
    bindToZonesInPlay(StopTriggers);
}

void RandomDelayTrigger::ActivateFromTrigger(const std::string& zoneID)
{
    // An id in both lists counts as a start. A start during a wait draws a new time, which
    // replaces the rest of the old one.
    if (listsZone(StartTriggers, zoneID))
        startWaiting();
    else if (listsZone(StopTriggers, zoneID))
        _isWaitingToActivate = false;
}

void RandomDelayTrigger::startWaiting()
{
    _isWaitingToActivate = true;
    _timeToWait = Chance().Float(MinTimeToWait, MaxTimeToWait);
}

void RandomDelayTrigger::OnFrame()
{
    if (!_isWaitingToActivate || (_timeToWait -= Time().Delta) > 0)
        return;
    // The next state is set before firing, so that a start or stop that arrives during the call
    // below is not overwritten.
    if (Looping)
        startWaiting();
    else
        _isWaitingToActivate = false;
    triggerAllReceiversAndEnemies(false);
}

bool RandomDelayTrigger::IsOptionSelected(const std::string& option, const std::string& fieldName)
{
    // HasOptions has already ruled out other names, so anything but StartTriggers means
    // StopTriggers.
    return HasOptions(fieldName) && listsZone(fieldName == "StartTriggers" ? StartTriggers : StopTriggers, option);
}

} // namespace tarnwick
