#pragma once
#include "combat/effects/DamageSourceType.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class MechBodyPart;

/// Base of what sets robots on fire that touch it, again and again for as long as they do.
class BurningBodyParts : public Component
{
public:
    /// What is inside then comes in anew.
    void OnEnabled() override { _touching.clear(); }
    void OnDestroyed() override { _touching.clear(); }

protected:
    virtual void ignite(const Vector3& point, MechBodyPart& bodyPart) = 0;

    /// One of the mind space, which knows no such fire, comes off at once.
    void beginContact(Collider& other, DamageSourceType damageSourceType);
    void endContact(const Collider& other);

private:
    struct Touching
    {
        Ref<MechBodyPart> Part;
        Ref<Collider> Through;
    };
    Routine igniteAgainAndAgain();
    void igniteOrForget(size_t index);

    std::vector<Touching> _touching;
    Running _igniting;
};

} // namespace tarnwick
