#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "level/triggers/ZoneReceiver.h"

namespace tarnwick
{

class ParticleSystem;

/// A cube of the fleet that stands about until somebody comes. It waits politely for the last sentence of whoever
/// talks, drives off and flies away.
class WarCubeController : public Component, public ZoneReceiver
{
public:
    /// The ids of its zones, with commas.
    std::string ActivateTriggers;
    /// Units a second, on the ground.
    float MoveSpeed = 6;
    /// It takes off as near as that to its target.
    float FlyWhenReachedDistance = 6;
    float FlyAcceleration = 0.25f;
    Ref<ParticleSystem> FlyVFX;
    /// In the world.
    Vector3 TargetMovePosition;
    /// In the world; above it the cube is gone.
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
    /// Of all cubes: whether the first of them that left has been remarked on.
    struct Departure
    {
        bool IsRemarkedOn = false;
    };
    static Departure& departure();

    bool _hasActivated = false, _isMoving = false, _isFlying = false;
    float _flySpeed = 0, _timeSinceMoveStarted = 0;
};

} // namespace tarnwick
