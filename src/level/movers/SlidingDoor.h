#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "level/objects/ToldToLatecomers.h"
#include "level/triggers/ZoneReceiver.h"

namespace tarnwick
{

/// A door that is opened by zones and animations. Each peer opens its own, and clients follow the server's. Its
/// Animator has the states "Open" and "Close".
class SlidingDoor : public SwitchedByServer, public ZoneReceiver
{
public:
    /// The ids of the zones, separated by commas.
    std::string OpenTriggers;
    bool PlayOpenSound = true, PlayCloseSounds = false;
    /// Blocks the doorway while it is closed.
    Ref<Object> DoorCollider;

    static void Describe(TypeOf<SlidingDoor>& type);
    // Opening an open door or closing a closed one does nothing.
    void OpenDoor() { OpenDoorWithAnimation("Open"); }
    void OpenDoorWithAnimation(const std::string& animationName);
    void CloseDoor();
    void OnCloseTriggerActivated() { CloseDoor(); }

    void ActivateFromTrigger(const std::string&) override { OpenDoor(); }
    bool IsOptionSelected(const std::string& option, const std::string&) override
    {
        return listsZone(OpenTriggers, option);
    }
    void OnEnabled() override;
    void OnStarted() override { bindToZonesInPlay(OpenTriggers); }

protected:
    bool isOn() const override { return _isOpen; }
    void takeState(bool isOn) override { isOn ? OpenDoor() : CloseDoor(); }

private:
    void set(bool isOpen);

    bool _isOpen = false;
};

/// Closes the door on the same object when one of its own zones activates.
class SlidingDoorCloser : public Component, public ZoneReceiver
{
public:
    std::string CloseTriggers;

    static void Describe(TypeOf<SlidingDoorCloser>& type);
    void ActivateFromTrigger(const std::string&) override { Find<SlidingDoor>()->OnCloseTriggerActivated(); }
    bool IsOptionSelected(const std::string& option, const std::string&) override
    {
        return listsZone(CloseTriggers, option);
    }
    void OnStarted() override { bindToZonesInPlay(CloseTriggers); }
};

/// Lets animations fling open the door on the same object, with the state "OpenQuickly".
class SlidingDoorQuickOpener : public Component
{
public:
    static void Describe(TypeOf<SlidingDoorQuickOpener>& type);
    void OpenQuickly() { Find<SlidingDoor>()->OpenDoorWithAnimation("OpenQuickly"); }
};

} // namespace tarnwick
