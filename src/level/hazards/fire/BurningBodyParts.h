#pragma once
#include "combat/effects/DamageSourceType.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class MechBodyPart;

/// Base of everything that sets fire to robots that touch it. It does so repeatedly for as long as they touch it.
class BurningBodyParts : public Component
{
public:
    /// Anything that is still inside sends an enter event again.
    void OnEnabled() override { _touching.clear(); }
    void OnDestroyed() override { _touching.clear(); }

protected:
    virtual void ignite(const Vector3& point, MechBodyPart& bodyPart) = 0;

    /// A part of the mind space does not burn. It comes off at once.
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
