#pragma once
#include "level/hazards/MovingPlatform.h"

namespace tarnwick
{

class Character;

/// A platform with doors that sets off by itself once every player and ally is inside. The BoxCollider on its object is
/// what counts as inside; its Animator has the parameter "AreDoorsOpen".
class LevelEditorElevator : public MovingPlatform
{
public:
    bool StartWithDoorsClosed = false;
    /// When it begins at its end.
    bool EndWithDoorsClosed = true;
    /// For a player who goes on from a checkpoint beyond it. Its start is the second of its sections.
    bool GoToEndIfStartSectionDisabled = false;
    /// The zones that open its doors.
    std::string OpenDoorsTrigger;
    /// By how much the inside is taken to be larger: for setting off, and for having left.
    float BoundsCheckExpansion = 0, BoundsCheckExpansionLeave = 0;

    static void Describe(TypeOf<LevelEditorElevator>& type);
    void OpenDoors();
    void CloseDoors();
    bool AreDoorsOpen() const { return _areDoorsOpen; }
    /// He is inside, and others keep it from setting off.
    bool IsWaitingForOthersThan(const Character& robot) const;

    void ActivateFromTrigger(const std::string& zoneID) override;
    bool IsOptionSelected(const std::string& option, const std::string& fieldName) override;
    void OnEnabled() override;
    void OnStarted() override;
    void OnPhysicsStep() override;

protected:
    void onMovingStarted() override;
    void onArrivedAtEndPos() override;

private:
    /// What a client knows of the ride, for it hears of no departure and no arrival.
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
    bool isInside(const Character& robot, float expansion) const;
    bool areAllPlayersInElevator() const;
    bool isAnyoneInElevator() const;

    bool _areDoorsOpen = false;
    /// -1 while no closing is due.
    double _timeToCheckIfWeCanCloseTheDoors = -1;
    Ride _ride = Ride::None;
};

} // namespace tarnwick
