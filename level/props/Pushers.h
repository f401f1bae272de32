#pragma once
#include "core/util/MinMaxRange.h"
#include "level/triggers/SimpleTriggerReceiver.h"

namespace tarnwick
{

class BladeCutArea;

/// A volume that throws loose things away from its middle.
class RepulseRigidBodyOnTrigger : public Component
{
public:
    MinMaxRange VerticalVelocity, HorizontalVelocity;

    static void Describe(TypeOf<RepulseRigidBodyOnTrigger>& type);
    void OnTriggerEnter(Collider& other) override;
};

/// The whole place is struck: all robots and all loose pieces are shoved along its forward axis.
class WorldImpactCharacterPusher : public SimpleTriggerReceiver
{
public:
    float VelocityToAdd = 0;

    static void Describe(TypeOf<WorldImpactCharacterPusher>& type);
    void PushAllActiveCharacters();

protected:
    void activateFromTrigger() override { PushAllActiveCharacters(); }
};

/// The end of the garbage chute: what comes down it is gone.
class DisposalArea : public Component
{
public:
    void OnTriggerEnter(Collider& other) override;
};

/// Blades that belong to a place, and always cut.
class ShredderBlade : public Component
{
public:
    std::vector<Ref<BladeCutArea>> BladeCutAreas;
    /// Once the level is won, nothing that turns below it does so any longer.
    bool StopAtEndOfLevel = false;

    static void Describe(TypeOf<ShredderBlade>& type);
    void OnStarted() override;

private:
    void rest();
};

} // namespace tarnwick
