#pragma once
#include "level/hazards/fire/BurningBodyParts.h"

namespace tarnwick
{

class BaseBodyPart;
class Character;

/// Sets fire to whatever touches it, be it solid or a volume. Robots whose feet it meets in their own way call it too.
class LavaFloor : public BurningBodyParts
{
public:
    /// Loose pieces and dead robots burn up whole. The player's team is safe where there is a PlayerNoCatchOnFireArea.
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
