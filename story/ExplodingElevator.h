#pragma once
#include "core/util/MinMaxRange.h"
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "level/triggers/ZoneReceiver.h"

namespace tarnwick
{

/// An elevator that never leaves. A zone opens its doors; once the player is inside it is shelled and blows up, and he
/// and his ally are thrown to the floor of the wreck. Its back wall is gone then, and the ally is sent out that way.
class ExplodingElevator : public Component, public ZoneReceiver
{
public:
    /// The ids of the zones that open it, with commas.
    std::string ExplodeTrigger;
    Ref<Object> NonExploded, Exploded;
    /// Looks where they fly.
    Ref<Object> MortarSpawnPoint;
    Ref<Object> MortarTemplate;
    int NumMortarsToCreate = 0;
    MinMaxRange WaitBetweenMortars;
    float MortarLaunchSpeed = 0;
    /// So much at most is added to their velocity along each axis, or taken away.
    Vector3 MortarVelocityOffset;
    float WaitAfterMortars = 0;
    Ref<Object> AfterExplosionAllyTarget;

    static void Describe(TypeOf<ExplodingElevator>& type);

    void CloseDoors();
    void StartExplosionSequence();
    /// He needs not to be sent any more.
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
