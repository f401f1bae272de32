#include "combat/weapons/PushCharacterIfTouchingEnvironment.h"
#include "combat/PeerRole.h"
#include "engine/physics/Collider.h"
#include "robot/character/FirstPersonMover.h"

namespace tarnwick
{

void PushCharacterIfTouchingEnvironment::Describe(TypeOf<PushCharacterIfTouchingEnvironment>& type)
{
    type.Field("ForwardVelocityToAdd", &PushCharacterIfTouchingEnvironment::ForwardVelocityToAdd);
}

void PushCharacterIfTouchingEnvironment::OnStarted() { _owner = FindAbove<Character>(); }

void PushCharacterIfTouchingEnvironment::OnTriggerStay(Collider& other)
{
    if (!_owner || !_owner->IsAttachedAndAlive() || CurrentPeerRole() == PeerRole::Client || other.IsTrigger())
        return;
    const auto* robot = dynamic_cast<const FirstPersonMover*>(_owner.Get());
    if (!robot || !robot->HasFallenDown()) // otherwise the floor itself would push a raptor that lies on it
        _owner->AddVelocity(_owner->Forward() * (ForwardVelocityToAdd * Time().Step));
}

} // namespace tarnwick
