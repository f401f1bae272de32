#include "combat/weapons/KickTriggerProbe.h"
#include "engine/physics/RigidBody.h"
#include "engine/physics/SphereCollider.h"
#include "flow/GameModeManager.h"
#include "robot/character/FirstPersonMover.h"

namespace tarnwick
{

void KickTriggerProbe::Describe(TypeOf<KickTriggerProbe>& type)
{
    type.Field("MultiplayerScale", &KickTriggerProbe::MultiplayerScale);
    type.Field("SendFlyingRelativeProbePos", &KickTriggerProbe::SendFlyingRelativeProbePos);
    type.Field("DisableKickingGarbage", &KickTriggerProbe::DisableKickingGarbage);
}

void KickTriggerProbe::Initialize(FirstPersonMover& owner)
{
    _owner = owner;
    _sphereCollider = Find<SphereCollider>();
    if (_sphereCollider)
    {
        _baselineColliderRadius = _sphereCollider->Radius();
        _baselineColliderCenter = _sphereCollider->Centre();
    }
    if (GameModeManager::IsMultiplayer() && MultiplayerScale > 0)
        Self().SetLocalScale(Vector3::One() * MultiplayerScale);
}

void KickTriggerProbe::OnEnabled()
{
    if (!_owner || !_sphereCollider)
        return;
    const bool isGiant = _owner->HasUpgrade(UpgradeType::Size);
    _sphereCollider->SetRadius(isGiant ? 0.75f : _baselineColliderRadius);
    _sphereCollider->SetCentre(isGiant ? Vector3(0.5f, 0.75f, 0) : _baselineColliderCenter);
}

void KickTriggerProbe::OnFrame()
{
    if (_owner && !_owner->IsAlive())
        Self().SetActive(false);
}

void KickTriggerProbe::OnTriggerEnter(Collider& other)
{
    if (Self().IsActiveSelf() && _owner && _owner->IsAlive() && other.Body())
        _owner->OnKickProbeCollidedWith(other, SendFlyingRelativeProbePos, DisableKickingGarbage);
}

} // namespace tarnwick
