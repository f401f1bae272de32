#pragma once
#include "combat/effects/FireSpreadDefinition.h"
#include "engine/describe/TypeOf.h"
#include "level/hazards/fire/BurningBodyParts.h"

namespace tarnwick
{

/// A volume of fire. Arrows that fly through it start to burn, and so does everything that stands in it.
class SetFireOnTrigger : public BurningBodyParts
{
public:
    FireSpreadDefinition FireSpread;
    tarnwick::DamageSourceType DamageSourceType = tarnwick::DamageSourceType::None;
    /// Spares enemies, allies and loose pieces.
    bool OnlyDamagePlayers = false;
    /// Removes the volume once the level is won.
    bool StopAtEndOfLevel = false;

    static void Describe(TypeOf<SetFireOnTrigger>& type);

    void OnStarted() override;
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override { endContact(other); }

protected:
    void ignite(const Vector3& point, MechBodyPart& bodyPart) override;
};

} // namespace tarnwick
