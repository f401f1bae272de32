#pragma once
#include "level/hazards/MovingPlatform.h"

namespace tarnwick
{

class Character;

/// A platform with doors that departs by itself once every player and ally is inside. A zone can call it back to its
/// start. The BoxCollider on its object defines the inside. Its Animator has the parameter "AreDoorsOpen".
class LevelEditorElevator : public MovingPlatform
{
public:
    bool StartWithDoorsClosed = false;
    /// Applies if the elevator begins at the end of its track.
    bool EndWithDoorsClosed = true;
    /// For players who continue from a checkpoint beyond the elevator. The second of its sections is the one at its
    /// start.
    bool GoToEndIfStartSectionDisabled = false;
    /// The ids of the zones that open its doors.
    std::string OpenDoorsTrigger;
    /// How much larger the inside counts as being: when checking for departure, and when checking whether somebody has
    /// left.
    float BoundsCheckExpansion = 0, BoundsCheckExpansionLeave = 0;

    static void Describe(TypeOf<LevelEditorElevator>& type);
    void OpenDoors();
    void CloseDoors();
    bool AreDoorsOpen() const { return _areDoorsOpen; }
    /// True if the robot is inside, but others keep the elevator from departing.
    bool IsWaitingForOthersThan(const Character& robot) const;

    void ActivateFromTrigger(const std::string& zoneID) override;
    bool IsOptionSelected(const std::string& option, const std::string& fieldName) override;
    void OnEnabled() override;
    void OnStarted() override;
    void OnPhysicsStep() override;
    bool HearsWhileInactive() const override { return true; } // like ToldToLatecomers
    using MovingPlatform::OnEvent;
    void OnEvent(ClientLoadedLevelEvent& event) override;
    void OnEvent(LevelObjectStateEvent& event) override;

protected:
    void onMovingStarted() override;
    void onArrivedAtStartOrEnd() override;

private:
    /// What a client knows about the ride. It isn't told about departure or arrival.
    enum class Ride
    {
        None,
        Expected,
        UnderWay
    };

    void takeFirstPlace();
    bool isStartSectionHidden() const;
    bool isAtStart() const;
    bool isReadyToDepart() const;
    void followRideOnClient();
    void tendDoorsAtEnd();
    void refreshDoorOpenAnimatorProps();
    void tellAboutDoors(const Route& route) const;
    bool isInside(const Character& robot, float expansion) const;
    bool areAllPlayersInElevator() const;
    bool isAnyoneInElevator() const;

    bool _areDoorsOpen = false;
    /// -1 if no closing is due.
    double _timeToCheckIfWeCanCloseTheDoors = -1;
    Ride _ride = Ride::None;
};

} // namespace tarnwick
