#include "level/hazards/fire/SetFireOnTrigger.h"
#include "combat/effects/FireManager.h"
#include "combat/projectiles/ArrowProjectile.h"
#include "core/util/CacheManager.h"
#include "engine/physics/Collider.h"
#include "flow/GameModeManager.h"
#include "robot/body/MechBodyPart.h"

namespace tarnwick
{

void SetFireOnTrigger::Describe(TypeOf<SetFireOnTrigger>& type)
{
    type.Field("FireSpread", &SetFireOnTrigger::FireSpread);
    type.Field("DamageSourceType", &SetFireOnTrigger::DamageSourceType);
}

void SetFireOnTrigger::OnTriggerEnter(Collider& other)
{
    if (GameModeManager::IsInLevelEditor())
        return;
    const Object* holder = other.Self().Parent();
    if (ArrowProjectile* arrow = holder ? CacheManager::GetArrowProjectile(*holder) : nullptr)
        arrow->SetOnFire(&FireManager::Instance()->Keep(FireSpread));
    beginContact(other, tarnwick::DamageSourceType::FireTrap);
}

void SetFireOnTrigger::ignite(const Vector3& point, MechBodyPart& bodyPart)
{
    if (!bodyPart.IsAnyVoxelWaitingtoBeDestroyed())
        bodyPart.TrySetOnFire(point, &FireManager::Instance()->Keep(FireSpread), DamageSourceType);
}

} // namespace tarnwick
