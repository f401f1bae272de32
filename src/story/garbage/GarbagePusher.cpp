#include "story/garbage/GarbagePusher.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Contact.h"
#include "engine/world/RefValue.h"
#include "flow/GameModeManager.h"
#include "robot/character/FirstPersonMover.h"

namespace tarnwick
{

void GarbagePusher::Describe(TypeOf<GarbagePusher>& type)
{
    type.Field("VelocityMagnitudeToAdd", &GarbagePusher::VelocityMagnitudeToAdd);
}

void GarbagePusher::OnContactStay(const Contact& contact)
{
    if (!GameModeManager::CanGarbagePushPlayerBack() || !Owner || !Owner->IsAttachedAndAlive())
        return;
    const Vector3 away = (Owner->Position() - contact.Other.Self().Position()).Flat();
    Owner->AddVelocity(away.Unit() * VelocityMagnitudeToAdd);
}

} // namespace tarnwick
