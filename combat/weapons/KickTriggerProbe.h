#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class FirstPersonMover;
class SphereCollider;

/// The ball on a foot, shield or weapon that is there while it kicks. Its robot hears of all it touches that can move.
class KickTriggerProbe : public Component
{
public:
    /// Its size in games with other players; 0 for the usual one.
    float MultiplayerScale = 0;
    /// Whom it hits flies to the side, and not ahead.
    bool SendFlyingRelativeProbePos = false;
    bool DisableKickingGarbage = false;

    static void Describe(TypeOf<KickTriggerProbe>& type);
    void Initialize(FirstPersonMover& owner);

    void OnEnabled() override;
    void OnFrame() override;
    void OnTriggerEnter(Collider& other) override;

private:
    Ref<FirstPersonMover> _owner;
    Ref<SphereCollider> _sphereCollider;
    float _baselineColliderRadius = 0.5f;
    Vector3 _baselineColliderCenter;
};

} // namespace tarnwick
