#pragma once
#include "core/util/MinMaxRange.h"
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "level/triggers/ZoneReceiver.h"

namespace tarnwick
{

/// An elevator that never departs. A zone opens its doors. Once the player is inside, it is shelled and blows up, which
/// throws the player and their ally to the floor of the wreck. Its back wall is then gone, and the ally is sent out
/// that way.
class ExplodingElevator : public Component, public ZoneReceiver
{
public:
    /// The ids of the zones that open it, separated by commas.
    std::string ExplodeTrigger;
    Ref<Object> NonExploded, Exploded;
    /// Its forward axis is the direction in which they fly.
    Ref<Object> MortarSpawnPoint;
    Ref<Object> MortarTemplate;
    int NumMortarsToCreate = 0;
    MinMaxRange WaitBetweenMortars;
    float MortarLaunchSpeed = 0;
    /// The maximum random change of their velocity along each axis, in either direction.
    Vector3 MortarVelocityOffset;
    float WaitAfterMortars = 0;
    Ref<Object> AfterExplosionAllyTarget;

    static void Describe(TypeOf<ExplodingElevator>& type);

    void CloseDoors();
    void StartExplosionSequence();
    /// Call this when the ally is already outside and need not be sent there.
    void SetAllyPassedAfterExplosion() { _allyPassedAfterExplosion = true; }

    void ActivateFromTrigger(const std::string& zoneID) override;
    bool IsOptionSelected(const std::string& option, const std::string&) override
    {
        return listsZone(ExplodeTrigger, option);
    }
    void OnCreated() override;
    void OnEnabled() override { CloseDoors(); }
    void OnStarted() override { bindToZonesInPlay(ExplodeTrigger); }
    void OnTriggerEnter(Collider& other) override;

private:
    Routine explode();
    void launchMortar();
    void blowUp();

    bool _allyPassedAfterExplosion = false, _areDoorsOpen = false, _hasExploded = false;
    std::vector<Ref<Object>> _spawnedMortars;
};

} // namespace tarnwick
