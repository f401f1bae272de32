#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class FirstPersonMover;
class SphereCollider;

/// The sphere on a foot, shield or weapon that is active during a kick. It reports every movable object it touches to
/// its robot.
class KickTriggerProbe : public Component
{
public:
    /// Its scale in multiplayer games; 0 for the default.
    float MultiplayerScale = 0;
    /// If true, robots it hits fly to the side instead of forwards.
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
