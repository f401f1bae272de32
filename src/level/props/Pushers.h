#pragma once
#include "core/util/MinMaxRange.h"
#include "level/triggers/SimpleTriggerReceiver.h"

namespace tarnwick
{

class BladeCutArea;

/// A volume that throws loose objects away from its centre.
class RepulseRigidBodyOnTrigger : public Component
{
public:
    MinMaxRange VerticalVelocity, HorizontalVelocity;

    static void Describe(TypeOf<RepulseRigidBodyOnTrigger>& type);
    void OnTriggerEnter(Collider& other) override;
};

/// Simulates an impact on the whole place: pushes all robots and all loose pieces along its forward axis.
class WorldImpactCharacterPusher : public SimpleTriggerReceiver
{
public:
    float VelocityToAdd = 0;

    static void Describe(TypeOf<WorldImpactCharacterPusher>& type);
    void PushAllActiveCharacters();

protected:
    void activateFromTrigger() override { PushAllActiveCharacters(); }
};

/// The end of the garbage chute. Destroys everything that comes down the chute.
class DisposalArea : public Component
{
public:
    void OnTriggerEnter(Collider& other) override;
};

/// Blades that are part of a place and always cut.
class ShredderBlade : public Component
{
public:
    std::vector<Ref<BladeCutArea>> BladeCutAreas;
    /// When the level is won, stops the blades and everything that rotates below this object.
    bool StopAtEndOfLevel = false;

    static void Describe(TypeOf<ShredderBlade>& type);
    void OnStarted() override;

private:
    void rest();
};

} // namespace tarnwick
