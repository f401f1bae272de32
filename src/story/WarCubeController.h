#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "level/triggers/ZoneReceiver.h"

namespace tarnwick
{

class ParticleSystem;

/// A cube of the fleet that stands around until its zone activates. It politely waits for the current speaker to
/// finish, then drives off and flies away.
class WarCubeController : public Component, public ZoneReceiver
{
public:
    /// The ids of its zones, separated by commas.
    std::string ActivateTriggers;
    /// Units per second, on the ground.
    float MoveSpeed = 6;
    /// It takes off at this distance from its target.
    float FlyWhenReachedDistance = 6;
    float FlyAcceleration = 0.25f;
    Ref<ParticleSystem> FlyVFX;
    /// In world coordinates.
    Vector3 TargetMovePosition;
    /// In world coordinates. The cube is destroyed above this height.
    float DestroyOnceReachedHeight = 120;

    static void Describe(TypeOf<WarCubeController>& type);

    void ActivateFromTrigger(const std::string& zoneID) override;
    bool IsOptionSelected(const std::string& option, const std::string&) override
    {
        return listsZone(ActivateTriggers, option);
    }
    void OnStarted() override { bindToZonesInPlay(ActivateTriggers); }
    void OnPhysicsStep() override;

private:
    void startMoving() { _isMoving = true; }
    void drive(float seconds);
    void fly(float seconds);
    /// Shared by all cubes: whether the departure of the first one has been commented on.
    struct Departure
    {
        bool IsRemarkedOn = false;
    };
    static Departure& departure();

    bool _hasActivated = false, _isMoving = false, _isFlying = false;
    float _flySpeed = 0, _timeSinceMoveStarted = 0;
};

} // namespace tarnwick
