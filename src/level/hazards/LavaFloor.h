#pragma once
#include "level/hazards/fire/BurningBodyParts.h"

namespace tarnwick
{

class BaseBodyPart;
class Character;

/// Sets fire to whatever touches it, whether its collider is solid or a trigger. Code that checks a robot's feet in its
/// own way calls it as well.
class LavaFloor : public BurningBodyParts
{
public:
    /// Loose pieces and dead robots burn up completely. The player's team is safe inside a PlayerNoCatchOnFireArea.
    void SetBodyPartOnFire(const Vector3& collisionPoint, BaseBodyPart& bodyPart);

    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override { endContact(other); }
    void OnContactBegin(const Contact& contact) override;
    void OnContactEnd(const Contact& contact) override;
    void OnDestroyed() override;

protected:
    void ignite(const Vector3& point, MechBodyPart& bodyPart) override;

private:
    void hearFirstDip(Character& robot, const BaseBodyPart& bodyPart);

    std::vector<Ref<Character>> _beenSetOnFireBefore;
};

} // namespace tarnwick
